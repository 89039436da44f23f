// The version of a kind of file that only grows: its blocks begin with the version that wrote them, and a
// program refuses blocks that are newer than itself. While a block is read, Version() is the block's.
//
//     auto in = mapEditor.OpenRead(data);          until `in` is disposed
//     if (mapEditor.Version() > 1) …               a field that came with version 2
#pragma once

#include <vector>

#include "base/Ref.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto {

namespace teskel::util {
class JarInflater;
}

namespace common::ver {

class VersionInputStream;
class VersionOutputStream;

class VersionCode {
public:
    explicit VersionCode(int32_t version) : latest_(version) {}

    int32_t Latest() const { return latest_; }  // the newest version that this program can read
    int32_t Version() const { return queue_.empty() ? latest_ : queue_.back(); }
    operator int32_t() const { return Version(); }

    VersionCode& Push(int32_t version);
    void Pop();

    VersionOutputStream OpenWrite() const;
    // An error that tells the player to update the program when the data are newer.
    VersionInputStream OpenRead(const Bytes& data);
    // Null when the pack has no such file.
    Ref<VersionInputStream> OpenRead(teskel::util::JarInflater& jar, const String& file);

private:
    int32_t latest_;
    std::vector<int32_t> queue_;
};

// Writes the version in force at the start of the data.
class VersionOutputStream : public java::io::ByteArrayOutputStream {
public:
    explicit VersionOutputStream(const VersionCode& version);
};

// Reads the version at the start of the data, which is then in force until the stream is closed.
class VersionInputStream : public java::io::ByteArrayInputStream {
public:
    VersionInputStream(const Bytes& data, VersionCode& version);
    ~VersionInputStream() override { VersionInputStream::Close(); }

    void Close() override;

private:
    VersionCode* version_;
};

}  // namespace common::ver
}  // namespace tarnwick::velto
