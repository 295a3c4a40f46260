/*
 * Runs a copy of tools/setup.sh in a temporary folder under different owners, callers and users,
 * and tells from its line of output whether it refused or went on.
 */
#include "base/Files.h"
#include "base/Root.h"
#include "tests/Program.h"

#include <gtest/gtest.h>

// What ./play, ./test and the tools begin with.
TEST(Setup, SudoIsRefusedOnlyInTheFolderOfWhoeverCallsIt)
{
    // This folder is only a probe: the cases need the right to change owners, so without it they
    // are skipped.
    if (const TemporaryFolder folder; chown(folder.path().c_str(), 1234, 1234) != 0)
        GTEST_SKIP() << "Only root can give a folder to others.";

    struct Case {
        const char* owner;
        const char* caller;
        const char* user;
        bool isRefused;
    };
    for (const Case& each : {Case{"1234", "1234", "0", true},
                             {"0", "1234", "0", false},
                             {"0", "0", "0", false},
                             {"1234", "", "0", false},
                             {"1234", "1234", "1234", false}}) {
        SCOPED_TRACE(testing::Message() << each.caller << " in the folder of " << each.owner << " as " << each.user);
        const TemporaryFolder folder;
        const std::string script = folder.path() + "tools/setup.sh";
        ASSERT_TRUE(writeFile(script, readFile(rootFolder() + "tools/setup.sh").value()));
        Program({"chown", "-R", each.owner, folder.path()}).readLine();
        // The variable imitates a call through sudo, and setpriv sets the actual user. The
        // script's path arrives as $0, and "ready" is printed only if sourcing it succeeds.
        const Program shell({"env", std::string("SUDO_UID=") + each.caller, "setpriv", "--reuid", each.user, "bash",
                             "-c", "source \"$0\" && echo ready", script});
        const std::string line = shell.readLine();
        EXPECT_EQ(line.find("without sudo") != line.npos, each.isRefused) << line;
        EXPECT_EQ(line == "ready", !each.isRefused) << line;
    }
}
