// Fragments that can be combined into an item.
#pragma once

int combinedItemId(int fragmentId);  // the id of that item; 0 if it isn't a fragment
