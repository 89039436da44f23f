// Makes resource packs, the files that JarInflater reads.
//
//     JarWriter pack;
//     pack.Add(u"img.inf", list);
//     pack.Add(u"button.png", picture);
//     const Bytes file = pack.ToByteArray();
//
// The reader asks for "a.png" when a list says "a.gif", and for "a.ogg" when it says "a.mld". Packs of the
// assets' top level ("build.dat") are stored enciphered with the game's key: Encrypter::Encode.
#pragma once

#include <unordered_set>

#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/pack/JarInflater.h"

namespace tarnwick::velto::teskel::util {

class JarWriter {
public:
    // A name that differs from an earlier one only by its case is an error: it would hide that file.
    void Add(const String& name, std::span<const uint8_t> content);
    void Add(const String& name, const Bytes& content) { Add(name, content.Span()); }
    void Add(const String& name, std::string_view text);

    Bytes ToByteArray() const;

private:
    std::vector<JarInflater::FileInfo> files_;
    std::unordered_set<String> names_;  // in lower case
    java::io::ByteArrayOutputStream data_;
};

}  // namespace tarnwick::velto::teskel::util
