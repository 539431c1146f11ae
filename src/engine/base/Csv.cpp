#include "engine/base/Csv.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

std::string_view CsvCells::next() {
    if (lineEnded_) fail("too few cells");
    std::string_view cell;
    if (rest_.starts_with('"')) {
        rest_.remove_prefix(1);
        cell = upTo(rest_.find('"'));
        rest_.remove_prefix(1);
        if (!rest_.empty() && rest_[0] != ',' && rest_[0] != '\n') fail("text goes on after its quote");
    } else {
        cell = upTo(std::min(rest_.find_first_of(",\n"), rest_.size()));
    }
    lineEnded_ = rest_.empty() || rest_[0] == '\n';
    if (!rest_.empty()) rest_.remove_prefix(1);
    return cell;
}

void CsvCells::endLine() {
    if (!lineEnded_) fail("too many cells");
    lineEnded_ = false;
    ++line_;
}

void CsvCells::fail(std::string_view what) const {
    throw std::runtime_error(join(table_, ", line ", line_, ": ", what));
}

void CsvCells::expect(std::string_view wanted) {
    const std::string_view cell = next();
    if (cell != wanted) fail(join("\"", cell, "\" stands where \"", wanted, "\" belongs"));
}

std::string_view CsvCells::upTo(std::size_t end) {
    if (end == std::string_view::npos) fail("text without its end");
    const std::string_view cell = rest_.substr(0, end);
    rest_.remove_prefix(end);
    return cell;
}

}  // namespace engine
