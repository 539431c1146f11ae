/*
 * Checks what firstDifference says about two logs with one command to a line; equal logs give an
 * empty text.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "tools/battle/CompareLogs.h"

namespace {

std::string compare(const std::string& a, const std::string& b) {
    std::istringstream first(a), second(b);
    return firstDifference(first, second);
}

TEST(CompareLogs, NamesTheFirstCommandThatDiffers) {
    const std::string start = "{\"t\":0.12,\"f\":6,\"name\":\"READY\"}\n", a = "{\"t\":1,\"f\":50,\"name\":\"A\"}\n",
                      b = "{\"t\":1,\"f\":51,\"name\":\"B\"}\n";
    EXPECT_EQ(compare(start + a, start + a), "");
    // The first command agrees, so the second is named, with the step of the first log: 50, not
    // 51.
    EXPECT_EQ(compare(start + a + b, start + b + a),
              "command 2, step 50\n  {\"t\":1,\"f\":50,\"name\":\"A\"}\n  {\"t\":1,\"f\":51,\"name\":\"B\"}");
    // A log that has ended has no step, so the other's 51 is used.
    EXPECT_EQ(compare(start, start + b), "command 2, step 51\n  (the end)\n  {\"t\":1,\"f\":51,\"name\":\"B\"}");
}

}  // namespace
