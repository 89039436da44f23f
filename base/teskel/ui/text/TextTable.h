// Texts by number, so that compiled formulas, tasks and data packs can hold a number instead of a text. The
// system's texts come with the content tables; the others are registered while the game runs and travel in
// every save. Each of these carries the tag under which it was registered, so that one group can be cleared
// alone. Any thread may use it.
#pragma once

#include "base/String.h"

namespace tarnwick {

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel {

namespace util {
class JarInflater;
}

namespace ui {

class TextTable {
public:
    static constexpr int32_t USERHEAD = 1'000'000;  // registered texts have numbers from here on

    static void SetTag(const String& tag);  // of the texts that this thread registers from now on
    static int32_t Regist(const String& text);
    static String Get(int32_t id);  // null when there is none
    static void Clear();            // the registered texts of the present tag

    // The system's texts, from the content tables.
    static void Load(util::JarInflater& archive);

    // The registered texts.
    static void Serialize(java::io::OutputStream& stream);
    static void Deserialize(java::io::InputStream& stream);
};

}  // namespace ui
}  // namespace velto::teskel
}  // namespace tarnwick
