// What most screens include, compiled once for them. Each file still names what it needs.
#pragma once

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/ui/Window.h"
#include "game/Precompiled.h"
#include "game/R.h"
#include "game/form/SubForm.h"
#include "game/surface/GameView.h"
#include "game/ui/AppDraw.h"
#include "game/ui/Soft.h"
