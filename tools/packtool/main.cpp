// Looks into resource packs and makes them, with the game's own reader and writer. Packs are read whether
// they are enciphered or not.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <iterator>

#include "base/java/io/InputStream.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "host/files/Files.h"
#include "host/headless/ProgramOptions.h"

namespace tarnwick::packtool {
namespace {

namespace fs = std::filesystem;
using velto::teskel::util::Encrypter;
using velto::teskel::util::JarInflater;
using velto::teskel::util::JarWriter;

Bytes ReadFile(const fs::path& path) {
    const auto content = host::Files::Read(fs::absolute(path));
    if (!content) throw IOException(u"there is no file " + String::FromUtf8(path.native()));
    return Bytes::Of(std::span<const uint8_t>(*content));
}

// Enciphers and deciphers.
void Encipher(const Bytes& pack) {
    if (!Encrypter::LoadKey()) throw IOException(u"the content has no key");
    // The bytes are changed in place, although the reference is const: Open and Seal go on with
    // the same object afterwards. Running it a second time undoes the first.
    Encrypter::Encode(pack);
}

// The pack is tried as it is first, so a plain one needs no key. If the reader throws, the same
// bytes are deciphered and read once more; a second failure goes on to the caller.
JarInflater Open(const std::string& path) {
    const Bytes pack = ReadFile(path);
    try {
        return JarInflater(pack);
    } catch (const Exception&) {
        Encipher(pack);
        return JarInflater(pack);
    }
}

// The second parameter is unused, but gives List the signature that Command::Run asks for.
void List(const std::string& pack, const std::string&) {
    const JarInflater jar = Open(pack);
    for (const JarInflater::FileInfo& file : jar.GetFileInfos())
        std::printf("%10d  %s\n", file.Size, file.Name.ToUtf8().c_str());
}

void Extract(const std::string& pack, const std::string& folder) {
    const JarInflater jar = Open(pack);
    for (const JarInflater::FileInfo& file : jar.GetFileInfos()) {
        // Normalizing comes before the test, so that ".." can only be left at the front: "a/../b"
        // becomes "b" and is written, "a/../../b" becomes "../b" and is refused. Files listed
        // before a refused name have been written by then.
        const fs::path name = fs::path(file.Name.ToUtf8()).lexically_normal();
        if (name.empty() || name.is_absolute() || *name.begin() == "..")
            throw IOException(u"the name leads out of the folder: " + file.Name);
        host::Files::Write(fs::absolute(folder) / name, jar.GetData(file).Span());
    }
}

// The names from ListTree are relative to the folder, and serve both as entry names and, joined to
// the folder, as paths to read.
Bytes Pack(const std::string& folder) {
    JarWriter pack;
    for (const std::string& name : host::Files::ListTree(fs::absolute(folder)))
        pack.Add(String::FromUtf8(name), ReadFile(fs::path(folder) / name));
    return pack.ToByteArray();
}

void Make(const std::string& folder, const std::string& pack) {
    host::Files::Write(fs::absolute(pack), Pack(folder).Span());
}

// Enciphering comes before the file is written, so a missing key leaves no pack behind.
void Seal(const std::string& folder, const std::string& pack) {
    const Bytes data = Pack(folder);
    Encipher(data);
    host::Files::Write(fs::absolute(pack), data.Span());
}

struct Command {
    std::string_view Name;
    int32_t ArgumentCount;
    void (*Run)(const std::string&, const std::string&);
    const char* Use;
};

constexpr Command kCommands[] = {
    {"list", 1, List, "list PACK              sizes and names"},
    {"extract", 2, Extract, "extract PACK FOLDER    writes the files into the folder"},
    {"make", 2, Make, "make FOLDER PACK       packs all files below the folder"},
    {"seal", 2, Seal, "seal FOLDER PACK       and enciphers the pack, as the game wants those in \"Data\""},
};

int ShowUse() {
    std::fputs("usage:\n", stderr);
    for (const Command& command : kCommands)
        std::fprintf(stderr, "  packtool %s\n", command.Use);
    return 2;
}

// The count leaves out the command's own name: "list PACK" has two arguments for a count of 1.
// There arguments.back() is the pack again, which List ignores. The result is 0 for success, 1 for
// a failed command and 2 for wrong use.
int Main(const std::vector<std::string>& arguments) {
    if (arguments.empty() || std::ranges::any_of(arguments, host::IsOption)) return ShowUse();
    const auto command = std::ranges::find(kCommands, arguments[0], &Command::Name);
    if (command == std::end(kCommands) || arguments.size() != static_cast<size_t>(command->ArgumentCount) + 1)
        return ShowUse();
    try {
        command->Run(arguments[1], arguments.back());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "packtool: %s\n", error.what());
        return 1;
    }
}

}  // namespace
}  // namespace tarnwick::packtool

int main(int count, char** arguments) {
    return tarnwick::packtool::Main({arguments + 1, arguments + count});
}
