// Reads the tables as a whole game: whether it can be played to its end, and whether all that they hold can
// be had. These are no mistakes of a build, which must take a story that is half written; "content check"
// tells them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "game/data/Rules.h"
#include "tools/content/Names.h"
#include "tools/content/Resources.h"
#include "tools/content/tables/Schema.h"

namespace tarnwick::content {

class Review {
public:
    // A sentence for each dead end, each trap and each missing picture. The tables must be loaded.
    static std::vector<std::string> Run(const Names& names, const std::filesystem::path& sources,
                                        const std::vector<Resource>& resources);

    void Refuse(bool wrong, const std::string& why);
    template <class Record>
    void Refuse(const Record& record, bool wrong, const std::string& why) {
        if (wrong) Refuse(true, Call(Record::Class().Name().ToUtf8(), record.id_) + ": " + why);
    }

private:
    explicit Review(const Names& names) : names_(names) {}

    std::string Call(const std::string& className, int32_t id) const;  // as its source begins: "goods tea"

    const Names& names_;
    std::vector<std::string> complaints_;
};

// The first argument of each call of the property, in any branch; 0 for one that the game hands over.
std::vector<int32_t> FirstArguments(const data::Script& script, int32_t property);

void ReviewDuties(Review& review);  // scripts without which a rule of the game stops half way
void ReviewReach(Review& review);   // what no player could ever get
void ReviewTraps(Review& review);   // numbers with which a rule runs away, or yields nothing
// Pictures that records name, and that nobody has drawn.
void ReviewLooks(Review& review, const std::filesystem::path& sources,
                 const std::vector<Resource>& resources);

}  // namespace tarnwick::content
