// What the save manager asks of the rest of the framework, beside the game's own blocks. Each owner installs
// itself when the system starts; an absent one has nothing to save. All of it runs on the UI thread.
#pragma once

#include <utility>

#include "base/Array.h"

namespace tarnwick::java::io {
class InputStream;
class OutputStream;
}  // namespace tarnwick::java::io

namespace tarnwick::velto::framework::savedata {

// Scripts that wait to go on.
class SavedScripts {
public:
    virtual ~SavedScripts() = default;

    virtual void NewGame() {}  // forgets them
    virtual void Serialize(java::io::OutputStream& stream);
    virtual void Deserialize(java::io::InputStream& stream);
};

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
    static SavedScripts& Scripts() { return *scripts_; }
    static SavedPool& Pool() { return *pool_; }
    static SavedMessages& Messages() { return *messages_; }

    // Null takes it out again.
    static void Install(SavedScripts* scripts) { scripts_ = scripts ? scripts : &noScripts_; }
    static void Install(SavedPool* pool) { pool_ = pool ? pool : &noPool_; }
    static void Install(SavedMessages* messages) { messages_ = messages ? messages : &noMessages_; }

private:
    static inline SavedScripts noScripts_;
    static inline SavedPool noPool_;
    static inline SavedMessages noMessages_;
    static inline SavedScripts* scripts_ = &noScripts_;
    static inline SavedPool* pool_ = &noPool_;
    static inline SavedMessages* messages_ = &noMessages_;
};

}  // namespace tarnwick::velto::framework::savedata
