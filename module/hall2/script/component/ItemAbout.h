// Shows the description of an item, with the layout Personal/About.
#pragma once

struct Row;

void showItemAbout(const Row& about, int growId);
