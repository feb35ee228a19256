// Tags for the actions of these components. With its tag, the previous action on a node is stopped
// before a new one starts.
#pragma once

enum ActionTag { kCountdownTag = 7301, kSlideTag, kMovePageTag };
