// The main of every test program. What the game logs meanwhile is shown for the test that fails, and for no other;
// with --gtest_brief=0 each test is named as it runs.
#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <memory>

#include "engine/base/Log.h"

namespace {

std::unique_ptr<engine::log::Capture> lines;

void showLines() {
    constexpr std::size_t kMost = 20;
    if (!lines || lines->lines().empty()) return;
    const auto& all = lines->lines();
    std::fprintf(stderr, "It logged%s\n", all.size() > kMost ? ", at last:" : ":");
    for (std::size_t i = all.size() > kMost ? all.size() - kMost : 0; i < all.size(); ++i)
        std::fprintf(stderr, "    %s\n", all[i].text.c_str());
}

class LogOfEachTest : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { lines = std::make_unique<engine::log::Capture>(); }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (test.result()->Failed()) showLines();
        lines.reset();
    }
};

void tellWhere() {
    if (const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info())
        std::fprintf(stderr, "\nThe program ended in %s.%s\n", test->test_suite_name(), test->name());
    showLines();
}

void watch(std::initializer_list<int> signals) {
    for (int signal : signals)
        std::signal(signal, [](int received) {
            std::signal(received, SIG_DFL);
            tellWhere();
            std::raise(received);
        });
}

}  // namespace

#if __has_feature(address_sanitizer)
extern "C" void __sanitizer_set_death_callback(void (*call)());
#endif

int main(int argc, char** argv) {
    testing::GTEST_FLAG(brief) = true;
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new LogOfEachTest);
    watch({SIGABRT, SIGINT, SIGTERM});
#if __has_feature(address_sanitizer)
    __sanitizer_set_death_callback(tellWhere);  // it takes the others itself
#else
    watch({SIGSEGV, SIGBUS, SIGFPE, SIGILL});
#endif
    return RUN_ALL_TESTS();
}
