#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace tarnwick::host {

// Small values that outlive the run: settings, marks of the start-up guard. UI thread only. A value that was
// stored as another kind reads as the given default.
class Preferences {
public:
    // The store of the program, "preferences.txt" in the data folder.
    static Preferences& Main();

    // Keeps its values in `file`. A damaged line is skipped, the others count.
    explicit Preferences(std::string file);

    int32_t GetInt(std::string_view key, int32_t missing = 0) const;
    float GetFloat(std::string_view key, float missing = 0) const;
    std::string GetText(std::string_view key, std::string_view missing = "") const;

    void SetInt(std::string_view key, int32_t value);
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const;
    void Delete(std::string_view key);
    void DeleteAll();

    void Save();  // on disk when it returns, or a FileError

private:
    using Value = std::variant<int32_t, float, std::string>;

    template <class T>
    T Get(std::string_view key, T missing) const;
    void Set(std::string_view key, Value value);
    void ReadLine(std::string_view line);

    std::string file_;
    std::map<std::string, Value, std::less<>> values_;
    bool changed_ = false;
};

}  // namespace tarnwick::host
