// The pictures of one archive that have a source, in one variant, each drawn when it is first asked for: they
// may be copied from each other and from those of other archives.
#pragma once

#include <optional>

#include "tools/content/Pictures.h"

namespace tarnwick::content {

class Library {
public:
    Library(std::filesystem::path archives, std::string archive, const Palette& palette, int32_t variant)
        : archives_(std::move(archives)),
          archive_(std::move(archive)),
          palette_(palette),
          variant_(variant) {}

    bool Has(const std::string& name) const { return exists(FileOf(name)); }  // "finger", "shared/marks"
    const Drawing& Get(const std::string& name) { return Draw(name, name, 0); }
    // From the archive's "default.pic", where the colour "own" is that of the number.
    const Drawing& GetDefault(const std::string& name, int32_t number) {
        return Draw(name, "default", number);
    }

private:
    std::filesystem::path FileOf(const std::string& name) const;
    const Drawing& Draw(const std::string& name, const std::string& file, int32_t own);
    const Drawing& Find(const std::string& name, const Source& source);

    std::filesystem::path archives_;
    std::string archive_;
    const Palette& palette_;
    int32_t variant_;
    int32_t depth_ = 0;  // pictures that are being drawn, each for the one before
    std::map<std::string, std::optional<Drawing>> drawings_;  // nothing while it is being drawn
};

}  // namespace tarnwick::content
