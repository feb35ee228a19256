// Fragments that can be combined into an item.
#pragma once

int productOf(int fragment);  // the id of that item; 0 if it isn't a fragment
