#pragma once

namespace tarnwick::host {

// From now on the program keeps most of what it frees for its next need. Getting memory from the system page
// by page takes several times as long as most work that is done in it: who needs megabytes for a moment,
// again and again and on the UI thread, calls this first. Any thread may.
void KeepFreedMemory();

}  // namespace tarnwick::host
