// What a developer asked to know of a frame, through Log::StartLogDrawCall and StartLogMesh: how often each
// image or material was drawn, and which images lie in the meshes at which depth.
#pragma once

namespace tarnwick::velto::teskel::ui {

void WriteDrawLogs();  // after the paint; ends the recordings

}  // namespace tarnwick::velto::teskel::ui
