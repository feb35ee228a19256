// The sign that the server is being waited for. It keeps every finger from what lies beneath, but
// its wheel shows only when the answer takes a while.
#pragma once

#include "engine/scene/Scene.h"

Node& showWaiting(Scene& scene, double after);
