#pragma once
// What makes a seat survive a cut line. Each end numbers the calls it sends, 1 for the first since the seat was taken,
// and keeps them until the other one says that it has seen them; what comes twice or out of turn is left out.
//
//   device:  line.send(log.add("f"));                             // "1 f"
//            if (auto call = log.take(text)) handle(*call);       // "f", or nothing
//   every second, and with `resume`:  request.seen = log.taken();
//   at `beat` and `resumed`:  log.seen(notice.seen);
//   on a new line, from told = 0:  while (auto* text = log.next(told)) line.send(*text);
#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace online {

class CallLog {
public:
    // What goes over the line, with its number; valid until it has been seen.
    const std::string& add(std::string_view call);
    // The other end has taken all calls up to this number. False when it can't have: that many were never sent.
    bool seen(long long number);
    bool isSeen() const { return unseen_.empty(); }
    // The next one for a line that has been given all up to `told`, which counts it then; null when there is none.
    const std::string* next(long long& told) const;
    std::size_t unseenBytes() const { return bytes_; }
    // Whether all of it can be said once more in no time: a thin line carries so much in 80 ms.
    bool isBrief() const { return bytes_ <= 4000; }
    static constexpr double kPatience = 1;  // seconds until a line that is held up is left all the same

    // The call in a text from the line, when it is the next one. `isWrong` says that the text is none, or leaves one
    // out; a repeated call is no mistake.
    std::optional<std::string_view> take(std::string_view text, bool* isWrong = nullptr);
    long long taken() const { return taken_; }

private:
    std::deque<std::string> unseen_;
    std::size_t bytes_ = 0;
    long long sent_ = 0, taken_ = 0;
};

}  // namespace online
