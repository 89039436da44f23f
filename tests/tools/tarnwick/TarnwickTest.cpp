// The program as a player starts it, also when something is wrong with his machine.
#include <gmock/gmock.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/syscall.h>

#include <thread>

#include "host/drawing/PictureFile.h"
#include "host/files/FolderLock.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

// Both paths are relative to the test's folder, where Play has the program keep its data.
constexpr char kAirport[] = "data/rs/0001", kSystemRecord[] = "data/rs/0000";

// For the calling thread and all that it starts: a program that opens a socket to a network is killed.
bool ForbidNetwork() {
    // The two numbers of a jump say how many rules to skip if the comparison holds and if it
    // doesn't. A call other than socket skips three and is allowed. For socket the first argument
    // is loaded: AF_UNIX skips the kill, any other family runs into it.
    sock_filter rules[] = {
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_socket, 0, 3),
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, args)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, AF_UNIX, 1, 0),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_KILL_PROCESS),
        BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
    };
    const sock_fprog filter{std::size(rules), rules};
    // The order matters: without special rights the kernel accepts a filter only from a thread
    // that has given up gaining new ones. Neither step can be taken back, so this must run in a
    // thread of its own.
    return prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0 &&
           prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &filter) == 0;
}

// Play starts the program in the test's folder. Most tests make an airport, let something go
// wrong, and finish with ExpectNextStartToWork, which compares the airport with the copy that
// MakeAirport kept in airport_.
class TarnwickTest : public ToolTest {
protected:
    TarnwickTest() : ToolTest("tarnwick") {}

    // With a content and a data folder of the test's own.
    Result Play(const std::string& options, const std::string& script = "") const {
        Write("script", script);
        // Only a test that has made its own copy of the content gets it; otherwise the variable is
        // inherited from the environment.
        const std::string content = Exists("content") ? " TARNWICK_CONTENT=content" : "";
        // The language is fixed because the tests look for English messages. The shell puts in
        // $PWD, which makes the data path absolute.
        return Shell("TARNWICK_LANGUAGE=en TARNWICK_DATA=\"$PWD/data\"" + content + " " + program_ +
                     " --headless --seed 1 --script script " + options);
    }
    Result PlayToTitle(const std::string& script = "") const { return Play("--frames 80", script); }

    void MakeAirport() {
        ASSERT_EQ(Shell("savetool new data").Status, 0);
        airport_ = Read(kAirport);
    }
    // Needs MakeAirport first. `visits` is the title count expected after this start, which is
    // itself included.
    void ExpectNextStartToWork(int32_t visits = 1) const {
        const Result result = PlayToTitle();
        EXPECT_EQ(result.Status, 0) << result.Output;
        // Neither digits nor line ends may stand between name and number, so a 2 isn't found in 12
        // or on a later line.
        EXPECT_THAT(Shell("savetool list data 0").Output,
                    testing::ContainsRegex("TITLE_COUNT[^0-9\n]*" + std::to_string(visits) + "\n"));
        EXPECT_EQ(Read(kAirport), airport_);
    }

    std::string airport_;
};

TEST_F(TarnwickTest, TellsHowItIsUsed) {
    EXPECT_EQ(Run("--help").Status, 0);
    EXPECT_THAT(Run("--version").Output, testing::MatchesRegex("Tarnwick [0-9]\\.[0-9][0-9]\n"));
    for (const char* wrong :
         {"--fast", "now", "--frames 3", "--headless --frames", "--headless --frames 0",
          "--headless --size 480", "--size x", "--headless --seed one", "--headless --script nothing"}) {
        const Result result = Run(wrong);
        EXPECT_EQ(result.Status, 2) << wrong;
        EXPECT_THAT(result.Output, HasSubstr("Usage: tarnwick")) << wrong;
    }
}

TEST_F(TarnwickTest, TheTitleLooksTheSameInEveryRunAndHasItsLanguageButton) {
    // The variables are set at the end of a pass and inherited by the next program, so b.png is
    // drawn with them in force and must still equal a.png.
    for (const std::string shot : {"a.png", "b.png"}) {
        const Result result = Play("--frames 130 --shot " + shot);
        ASSERT_EQ(result.Status, 0) << result.Output;
        EXPECT_EQ(result.Output, "");
        ::setenv("MESA_GL_VERSION_OVERRIDE", "3.1", 1);  // as on a Raspberry Pi
        ::setenv("MESA_GLSL_VERSION_OVERRIDE", "140", 1);
    }
    ::unsetenv("MESA_GL_VERSION_OVERRIDE");
    ::unsetenv("MESA_GLSL_VERSION_OVERRIDE");
    const std::string file = Read("a.png");
    EXPECT_TRUE(file == Read("b.png"));

    // The button is drawn for the first time long after the library's pictures were loaded.
    const host::Picture picture = host::ReadPicture(host::Bytes(file.begin(), file.end())).value();
    // y counts from the top, but the picture begins with its lowest row: (430, 30) is in row 823,
    // index 395470.
    const auto pixel = [&](size_t x, size_t y) { return picture.argb.at((853 - y) * 480 + x); };
    EXPECT_NE(pixel(430, 30), pixel(380, 30));
}

TEST_F(TarnwickTest, WithoutAHostItOpensNoSocket) {
    fs::copy(std::getenv("TARNWICK_CONTENT"), folder_ / "content", fs::copy_options::recursive);
    // The temporary jthread is joined at the end of this statement, so the test waits for it. The
    // filter ends with the thread, and later tests can use the network again.
    std::jthread([this] {
        if (!ForbidNetwork()) GTEST_SKIP() << "this machine can't forbid it";
        EXPECT_EQ(PlayToTitle().Status, 0);
        Write("content/settings.txt", Read("content/settings.txt") + "SERVICE_HOST = 127.0.0.1:1\n");
        // This run shows that the filter works, without which the first would prove nothing. No
        // server is needed, as the program is killed when it asks for the socket. A status above 1
        // tells that from an ordinary failure.
        EXPECT_GT(PlayToTitle().Status, 1) << "with a host it must have been killed";
    });
}

TEST_F(TarnwickTest, DamagedContentIsNamed) {
    MakeAirport();
    fs::copy(std::getenv("TARNWICK_CONTENT"), folder_ / "content", fs::copy_options::recursive);
    const std::string system = Read(kSystemRecord);
    // No value in `damage` means that the file is removed; a text replaces its contents, and an
    // empty one leaves it with no bytes. Spaces around `named` keep a short name from matching
    // inside a longer word.
    const struct {
        std::string file;
        std::optional<std::string> damage;
        std::string named;
    } cases[] = {
        {"Data/encrypt_key.inf", std::nullopt, "encrypt_key.inf"},
        {"Data/encrypt_key.inf", "1234abcd,5678ef01", "encrypt_key.inf"},
        {"Library/VeltoFramework.resource.system.bytes", "", "resource.system"},
        {"Library/VeltoLibrary.resource.veltolib.bytes", std::nullopt, "resource.veltolib"},
        {"Fonts/default.ttf", "no letters", "Fonts"},
        {"Data/com.dat", std::nullopt, " com "},
        {"Data/xls.dat", "not a pack", "xls.dat"},
        {"Data/game.dat", std::nullopt, " game "},
        {"Data/map.dat", std::nullopt, " map "},
        {"Data/ending.dat", "not a pack", " ending "},
        {"Data/season_chip/seb.txt", "0\tlost.seb", "lost.seb"},
    };
    for (const auto& [file, damage, named] : cases) {
        const std::string path = "content/" + file, whole = Read(path);
        if (damage) {
            Write(path, *damage);
        } else {
            fs::remove(folder_ / path);
        }
        // Yes to whatever is asked.
        const Result result = PlayToTitle("15 key Return\n");
        EXPECT_EQ(result.Status, 1) << file;
        EXPECT_THAT(result.Output, HasSubstr("missing or damaged")) << file;
        EXPECT_THAT(result.Output, HasSubstr(named)) << file;
        // The service counts the start in the system record once the key has proved right.
        EXPECT_TRUE(named != "encrypt_key.inf" || Read(kSystemRecord) == system) << file;
        // Each case must meet only its own damage, so the file is put back before the next.
        Write(path, whole);
    }
    // One visit is expected: none of the failed starts may have counted as one.
    ExpectNextStartToWork();
}

TEST_F(TarnwickTest, ADamagedSystemRecordIsReplacedOnlyOnRequestAndIsKept) {
    MakeAirport();
    // With the backup gone, the scribbled record is all that is left of the system's data.
    fs::remove(folder_ / "data/rs/0000_backup");
    Write(kSystemRecord, "scribbled on by somebody");

    // Escape declines the replacement, so the file must stay as it is; Return below accepts it,
    // and the old contents move to another name.
    EXPECT_THAT(PlayToTitle("10 key Escape\n").Output, HasSubstr("the system record"));
    EXPECT_EQ(Read(kSystemRecord), "scribbled on by somebody");

    PlayToTitle("10 key Return\n");
    EXPECT_EQ(Read("data/rs/0000_kept1"), "scribbled on by somebody");
    // The start that replaced the record reached the title too, so this is the second visit.
    ExpectNextStartToWork(2);
}

TEST_F(TarnwickTest, ASecondGameInTheSameFolderIsRefused) {
    MakeAirport();
    std::optional<host::FolderLock> other(std::in_place, folder_ / "data");
    const std::string system = Read(kSystemRecord);
    const Result result = PlayToTitle();
    EXPECT_EQ(result.Status, 3);
    EXPECT_THAT(result.Output, HasSubstr("already running"));
    EXPECT_EQ(Read(kSystemRecord), system);
    // A refused start must not leave even its preferences behind.
    EXPECT_FALSE(Exists("data/preferences.txt"));
    // Gives the lock back; the next start would be refused as well otherwise.
    other.reset();
    ExpectNextStartToWork();
}

TEST_F(TarnwickTest, AWriteThatTheSystemRefusesDoesNotKillIt) {
    MakeAirport();
    Write("data/preferences.txt", "damaged\n");  // so it has something to tell
    PlayToTitle();
    Write("data/preferences.txt", "damaged\n");
    // `true` ends at once, so after the pause nobody reads the pipe and the program's output meets
    // SIGPIPE, which kills by default and would give 141. The status goes through a file because
    // the pipeline's own is that of `true`, and the loop waits until it is written.
    Shell("(sleep 0.3; TARNWICK_DATA=\"$PWD/data\" " + program_ +
          " --headless --frames 80; echo $? >status) 2>&1 | true; while [ ! -s status ]; do sleep 0.1; done");
    EXPECT_EQ(Read("status"), "0\n");

    // No file may grow beyond 0 bytes. Such a write raises SIGXFSZ, which kills by default; a
    // program that ignores it gets the error "File too large" and can report it, as the status 1
    // shows.
    const Result limited = Shell("ulimit -f 0; TARNWICK_DATA=\"$PWD/data\" " + program_ + " --headless");
    EXPECT_EQ(limited.Status, 1);
    EXPECT_THAT(limited.Output, HasSubstr("File too large"));
}

// Even an administrator can't write into a folder that is a file.
TEST_F(TarnwickTest, AFolderThatCannotBeWrittenIsNamed) {
    MakeAirport();
    for (const std::string blocked : {"data", "data/rs"}) {
        fs::rename(folder_ / blocked, folder_ / "away");
        Write(blocked, "");
        const Result result = PlayToTitle();
        EXPECT_EQ(result.Status, 1);
        EXPECT_THAT(result.Output, HasSubstr("can't be read or written")) << blocked;
        // The data folder is named even when it is "data/rs" that is blocked.
        EXPECT_THAT(result.Output, HasSubstr(folder_ / "data"));
        // The file has to go first, since a folder can't be renamed onto a file.
        fs::remove(folder_ / blocked);
        fs::rename(folder_ / "away", folder_ / blocked);
    }
    fs::rename(folder_ / "data", folder_ / "away");
    fs::create_symlink("nowhere", folder_ / "data");
    EXPECT_THAT(PlayToTitle().Output, HasSubstr("it is a link to nowhere"));
    // Removes the link itself, not what it points to.
    fs::remove(folder_ / "data");
    fs::rename(folder_ / "away", folder_ / "data");
    ExpectNextStartToWork();
}

}  // namespace
}  // namespace tarnwick
