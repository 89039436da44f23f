// The rest of a run that has stopped: the script, its arguments and the line to go on from. It waits in the
// list of ScriptEngine and travels with the save; a form or the form stack may hold it too, to start it
// sooner.
#pragma once

#include <optional>

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::framework::formula {
class FormulaArgs;
class Contents;
}  // namespace tarnwick::velto::framework::formula

namespace tarnwick::velto::framework::script {

class ScriptData;
struct ScriptCode;

// The call of a line that does nothing but tell the player something, such as a talk; null for any other
// line.
formula::Contents* SpeechOf(const ScriptCode& line);

class DelayScript : public Object, public teskel::util::ISerializable {
public:
    DelayScript() = default;
    DelayScript(Ref<ScriptData> script, Ref<formula::FormulaArgs> args, const Array<int32_t>& argi,
                int32_t line)
        : script_(std::move(script)), args_(std::move(args)), argi_(argi.Clone()), line_(line) {}

    void Serialize(java::io::OutputStream& stream) const override;
    // A script that belongs to a record is that record's own object again, unless the content has changed it
    // since: then the saved one goes on.
    void Deserialize(java::io::InputStream& stream) override { Read(stream, 0); }

    Ref<ScriptData> script_;
    Ref<formula::FormulaArgs> args_;
    Array<int32_t> argi_;
    int32_t line_ = 0;
    int32_t wait_ = 0;  // visits of ScriptEngine::Update that pass before it is due
    // Somebody is still speaking because of this line. After a load the script begins with it, so that he
    // says it again.
    std::optional<int32_t> repeatedLine_;
    // A script that came to a form which already had this one. It is started from the list, not from here.
    Ref<DelayScript> afterScript_;

private:
    void Read(java::io::InputStream& stream, int32_t depth);
};

}  // namespace tarnwick::velto::framework::script
