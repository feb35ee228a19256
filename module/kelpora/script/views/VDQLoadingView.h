// The sibling game, which is no part of the installed package.
#pragma once

void checkVDQVersion();  // opens it; what is missing or too old is fetched first
