// All pictures that have a source, in one variant, each drawn when it is first asked for: pictures may be
// copied from each other.
#pragma once

#include <optional>

#include "tools/content/Pictures.h"

namespace tarnwick::content {

class Library {
public:
    Library(std::filesystem::path archives, const Palette& palette, int32_t variant)
        : archives_(std::move(archives)), palette_(palette), variant_(variant) {}

    bool Has(const std::string& name) const { return exists(FileOf(name)); }  // "com/finger"
    const Drawing& Get(const std::string& name);

private:
    std::filesystem::path FileOf(const std::string& name) const { return archives_ / (name + ".pic"); }

    std::filesystem::path archives_;
    const Palette& palette_;
    int32_t variant_;
    std::map<std::string, std::optional<Drawing>> drawings_;  // nothing while it is being drawn
};

}  // namespace tarnwick::content
