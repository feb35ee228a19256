// What an item is, in its own words: fills the layout Personal/About.
#pragma once

class Parts;

void showItemAbout(const Parts& node, int growId);
