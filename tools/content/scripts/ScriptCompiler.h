// Turns the clear text of a script into the cell that the game reads. It checks every line, puts numbers in
// the place of names, and hands the result to the game's own compiler, which alone would let many a mistake
// pass in silence. content/README.md teaches the language.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace tarnwick::content {

// A line as it stands in its file: with its indentation, and with its comment if it has one.
struct ScriptLine {
    int32_t number;
    std::string text;
};

// What scripts need to know of the tables. A table is called like its record class without "data." and
// "Data": "Event", "Item", "ChipModel", "Character".
class ScriptRecords {
public:
    virtual ~ScriptRecords() = default;

    // The id of the record with this symbolic name.
    virtual std::optional<int32_t> Find(const std::string& table, const std::string& name) = 0;
    virtual std::vector<std::string> NamesOf(const std::string& table) = 0;
    virtual bool Holds(const std::string& table, int32_t id) = 0;
    // Makes a "Talk", "EventMessage" or "News" from the lines that stand below the call, and tells its id.
    virtual int32_t AddSpoken(const std::string& table, const std::string& file,
                              std::span<const ScriptLine> lines) = 0;
    virtual void AddTranslation(const std::string& japanese, const std::string& english,
                                const std::string& file, int32_t line) = 0;
};

// One compiler serves all scripts of a build. A mistake is a SourceError with file and line.
class ScriptCompiler {
public:
    explicit ScriptCompiler(ScriptRecords& records) : records_(records) {}

    // What is to happen. Without lines the cell is empty.
    std::string Actions(const std::string& file, std::span<const ScriptLine> lines);
    // What must hold: all lines together, or what a RETURN says. Without lines the cell is empty.
    std::string Conditions(const std::string& file, std::span<const ScriptLine> lines);

    // The file "strtbl.txt", with the quoted texts of all scripts that were compiled.
    std::string TextTable() const;

private:
    std::string Compile(const std::string& file, std::span<const ScriptLine> lines, bool conditions);

    ScriptRecords& records_;
    // The ids may change with every build, because a save carries the texts that it needs.
    std::map<std::string, int32_t> textIds_;
};

}  // namespace tarnwick::content
