// What an item is, in its own words: fills the layout Personal/About.
#pragma once

struct Row;

void showItemAbout(const Row& about, int growId);
