/*
 * Draws pictures when they are asked for and keeps them by name. An entry is in the map, still
 * empty, while its source is read; a reader that needs another picture comes back through Find,
 * which takes an empty entry for a circle.
 */
#include "tools/content/Library.h"

#include "base/Finally.h"

namespace tarnwick::content {

std::filesystem::path Library::FileOf(const std::string& name) const {
    return (name.find('/') != std::string::npos ? archives_ : archives_ / archive_) / (name + ".pic");
}

const Drawing& Library::Find(const std::string& name, const Source& source) {
    constexpr int32_t kDeepest = 100;
    if (depth_ > kDeepest) source.Fail("too many pictures are made from one another");
    const auto known = drawings_.find(name);
    if (known != drawings_.end() && !known->second) source.Fail(name + " is made from this picture");
    if (known == drawings_.end() && !Has(name)) source.Fail("there is no picture " + name);
    return Get(name);
}

const Drawing& Library::Draw(const std::string& name, const std::string& file, int32_t own) {
    // Drawing may add more entries before this one is filled. An iterator of std::map stays valid
    // then, as do the references handed out earlier.
    const auto [place, isNew] = drawings_.try_emplace(name);
    if (isNew) {
        ++depth_;
        const Finally end([this] { --depth_; });
        PictureReader reader(palette_, {variant_, own},
                             [this](const std::string& other, const Source& source) -> const Drawing& {
                                 return Find(other, source);
                             });
        place->second = reader.Read(Source(FileOf(file)));
    }
    return *place->second;
}

}  // namespace tarnwick::content
