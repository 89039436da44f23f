#include "tools/content/Library.h"

namespace tarnwick::content {

const Drawing& Library::Get(const std::string& name) {
    const auto [place, isNew] = drawings_.try_emplace(name);
    if (isNew) {
        const std::string archive = name.substr(0, name.find('/') + 1);
        PictureReader reader(
            palette_, variant_, [&](const std::string& other, const Source& source) -> const Drawing& {
                const std::string full = other.find('/') == std::string::npos ? archive + other : other;
                const auto known = drawings_.find(full);
                if (known != drawings_.end() && !known->second)
                    source.Fail(other + " is made from this picture");
                if (!Has(full)) source.Fail("there is no picture " + full);
                return Get(full);
            });
        place->second = reader.Read(Source(FileOf(name)));
    }
    return *place->second;
}

}  // namespace tarnwick::content
