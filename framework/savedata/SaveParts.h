// What the save manager asks of the rest of the framework, beside the game's own blocks. Each owner installs
// itself when the system starts; an absent one has nothing to save. All of it runs on the UI thread.
#pragma once

#include <utility>

#include "base/Array.h"

namespace tarnwick::velto::framework::savedata {

// Objects that several blocks refer to are stored once, in a pool of their own.
class SavedPool {
public:
    virtual ~SavedPool() = default;

    virtual void BeginSerialize() {}
    virtual Bytes EndSerialize() { return Bytes(0); }  // registers the names of their types as texts
    virtual void BeginDeserialize(const Bytes& /*pool*/) {}
    virtual void EndDeserialize() {}
};

// Announcements that still wait to be shown.
class SavedMessages {
public:
    virtual ~SavedMessages() = default;

    virtual void Clear() {}
};

class SaveParts {
public:
    static SavedPool& Pool() { return *pool_; }
    static SavedMessages& Messages() { return *messages_; }

    // Null takes it out again.
    static void Install(SavedPool* pool) { pool_ = pool ? pool : &noPool_; }
    static void Install(SavedMessages* messages) { messages_ = messages ? messages : &noMessages_; }

private:
    static inline SavedPool noPool_;
    static inline SavedMessages noMessages_;
    static inline SavedPool* pool_ = &noPool_;
    static inline SavedMessages* messages_ = &noMessages_;
};

}  // namespace tarnwick::velto::framework::savedata
