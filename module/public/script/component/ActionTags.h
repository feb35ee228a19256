// By these an action replaces the one before it on the same node.
#pragma once

enum ActionTag { kCountdownTag = 7301, kSlideTag, kCircleTag };
