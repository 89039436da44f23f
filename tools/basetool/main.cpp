// basetool looks into saves and packs with the game's own library, one small command at a time.
#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "game/cfg/MyConfig.h"
#include "host/files/Files.h"
#include "host/headless/ProgramOptions.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {
namespace {

// One row of the table below. The help, the check of the arguments and the call all draw on it, so
// a new command needs only its row and its function.
struct Command {
    std::string_view Name;
    std::string_view Arguments;  // one word each
    void (*Run)(const basetool::Arguments&);
    std::string_view Summary;

    size_t ArgumentCount() const {
        // Counts the spaces between the words: "IN OUT" has one and so gives 2. The words must be
        // parted by exactly one space.
        return Arguments.empty() ? 0 : 1 + std::count(Arguments.begin(), Arguments.end(), ' ');
    }
};

constexpr Command kCommands[] = {
    {"config", "", PrintConfig, "every setting as the game sees it, and what else the content may set"},
    {"decode", "FILE", Decode, "the encoding of a text, then the text"},
    {"checksum", "FILE", PrintChecksum, "the checksum that guards records"},
    {"compress", "IN OUT", Compress, "packs a file as the game packs blocks"},
    {"expand", "IN OUT", Expand, "unpacks such a file"},
    {"seal", "IN OUT", Seal, "makes a guarded, enciphered record of a file"},
    {"open", "IN OUT", Open, "the content of such a record"},
    {"props", "FILE", PrintProps, "the numbers, texts and blocks with which a save begins"},
};

// Returns the status for wrong use, so that callers can pass it straight on.
int ShowUse() {
    std::fputs("usage: basetool COMMAND ARGUMENTS\n", stderr);
    for (const Command& command : kCommands) {
        std::string call(command.Name);
        if (!command.Arguments.empty()) call.append(" ").append(command.Arguments);
        // Printing through data() needs a closing zero, which the summaries have because they are
        // literals.
        std::fprintf(stderr, "  %-24s %s\n", call.c_str(), command.Summary.data());
    }
    return 2;
}

int Main(const Arguments& arguments) {
    // The test for no arguments comes first, as arguments[0] is read below. An option in any place
    // brings up the help.
    if (arguments.empty() || std::ranges::any_of(arguments, host::IsOption)) return ShowUse();
    const auto command = std::ranges::find(kCommands, arguments[0], &Command::Name);
    // The name of the command is not counted: "seal a b" has three words and needs two arguments.
    if (command == std::end(kCommands) || command->ArgumentCount() != arguments.size() - 1) return ShowUse();
    try {
        // Stands before the command, which may need the settings, and inside the try, so that a
        // failure here is also reported in one line.
        cfg::MyConfig::Create(&cfg::MyConfig::Values());
        cfg::MyConfig::Init(nullptr);
        command->Run({arguments.begin() + 1, arguments.end()});
        return 0;
    } catch (const std::exception&) {
        const std::string text = DescribeError(std::current_exception()).ToUtf8();
        // Keeps the first line only. Without a line end, find gives npos and substr takes the
        // whole text.
        std::fprintf(stderr, "basetool: %s\n", text.substr(0, text.find('\n')).c_str());
        return 1;
    }
}

}  // namespace

Bytes ReadFile(const std::string& path) {
    const auto content = host::Files::Read(std::filesystem::absolute(path));
    // A missing file is an error here, so that no command mistakes it for an empty one.
    if (!content) throw IOException(u"there is no file " + String::FromUtf8(path));
    return Bytes::Of(std::span<const uint8_t>(*content));
}

void WriteFile(const std::string& path, const Bytes& data) {
    host::Files::Write(std::filesystem::absolute(path), data.Span());
}

void PrintLine(const String& line) {
    // Adds the line end itself. Writing by length also lets a zero character within the text
    // through.
    const std::string text = line.ToUtf8() + "\n";
    std::fwrite(text.data(), 1, text.size(), stdout);
}

}  // namespace tarnwick::basetool

int main(int count, char** arguments) {
    // Leaves out the name of the program.
    return tarnwick::basetool::Main({arguments + 1, arguments + count});
}
