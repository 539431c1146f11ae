#include "online/wire/CallLog.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Text.h"

namespace online {

const std::string& CallLog::add(std::string_view call) {
    unseen_.push_back(engine::join(++sent_, ' ', call));
    bytes_ += unseen_.back().size();
    return unseen_.back();
}

bool CallLog::seen(long long number) {
    if (number > sent_ || number < 0) return false;
    while (sent_ - static_cast<long long>(unseen_.size()) < number) {
        bytes_ -= unseen_.front().size();
        unseen_.pop_front();
    }
    return true;
}

const std::string* CallLog::next(long long& told) const {
    const long long seen = sent_ - static_cast<long long>(unseen_.size());
    told = std::max(told, seen);
    return told < sent_ ? &unseen_[static_cast<std::size_t>(told++ - seen)] : nullptr;
}

std::optional<std::string_view> CallLog::take(std::string_view text, bool* isWrong) {
    long long number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const auto digits = static_cast<std::size_t>(end - text.data());
    const bool isCall = error == std::errc() && number > 0 && digits < text.size() && text[digits] == ' ';
    if (isWrong) *isWrong = !isCall || number > taken_ + 1;
    if (!isCall || number != taken_ + 1) return std::nullopt;
    taken_ = number;
    return text.substr(digits + 1);
}

}  // namespace online
