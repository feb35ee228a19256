// The sibling game, whose resources aren't part of the installed package.
#pragma once

void checkVDQVersion();  // opens it; first downloads what is missing or outdated
