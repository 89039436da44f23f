// Why the game can't start, in words from which the player can tell what to mend. Nothing of his has been
// changed, so the next start works once the cause is gone.
//
//     StartException::Reading(u"xls.dat", [] { LoadTables(); });
#pragma once

#include <functional>

#include "base/teskel/util/diagnostics/VeltoException.h"

namespace tarnwick::velto::teskel::ui {
class ResourceManager;
}

namespace tarnwick::velto::framework::main {

class StartException : public teskel::util::VeltoException {
public:
    using VeltoException::VeltoException;
    const char* TypeName() const override { return "StartException"; }

    // Each runs a step of the start, and blames its failure on that file of the content or on the data
    // folder.
    static void Reading(const String& file, const std::function<void()>& step);
    static void Storing(const std::function<void()>& step);

    // Another game is running in the data folder. The program ends with a status of its own.
    [[noreturn]] static void RefuseSecondGame();
    static constexpr int kSecondGame = 3;

    // For a step of Reading: a folder goes on without the files that it can't read, but a game can't.
    static void DemandWhole(const teskel::ui::ResourceManager& folder);
};

}  // namespace tarnwick::velto::framework::main
