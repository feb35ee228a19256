// Shows the description of an item, with the layout Personal/About.
#pragma once

struct Row;

void showItemDescription(const Row& panel, int growId);
