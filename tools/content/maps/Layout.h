// Reads a map that is drawn in letters. content/README.md tells how.
#pragma once

#include "tools/content/maps/Models.h"

namespace tarnwick::content {

chips::Grid<chips::data::MapWriter::Stack> ReadLayout(Source source, const Models& models);

}  // namespace tarnwick::content
