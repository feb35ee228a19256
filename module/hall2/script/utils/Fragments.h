// Fragments, of which enough become something whole.
#pragma once

int productOf(int fragment);  // what they become; 0 for what is no fragment
