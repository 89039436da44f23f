#include "framework/savedata/SaveParts.h"

#include "base/teskel/util/diagnostics/VeltoException.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::framework::savedata {

using teskel::util::IllegalFileException;
using teskel::util::StreamUtil;

void SavedScripts::Serialize(java::io::OutputStream& stream) {
    StreamUtil::WriteInt(stream, 0);
}

// Scripts have no length of their own: nobody else can read past them.
void SavedScripts::Deserialize(java::io::InputStream& stream) {
    if (StreamUtil::ReadInt(stream) != 0) throw IllegalFileException(u"the save holds scripts");
}

}  // namespace tarnwick::velto::framework::savedata
