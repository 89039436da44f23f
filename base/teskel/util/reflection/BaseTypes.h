// The base library's list of the types that a file may name: numbers, texts, their arrays and holders, and
// the value types. The application registers it as it starts; programs without one call it themselves.
#pragma once

namespace tarnwick::velto::teskel::util {

void RegisterBaseTypes();  // a second call changes nothing

}  // namespace tarnwick::velto::teskel::util
