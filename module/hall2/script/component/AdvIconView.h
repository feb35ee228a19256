// The gift for watching an advert: shows the time until the next one, then takes a tap. Who is rich
// already gets none. For games that show adverts: no screen has it so far.
#pragma once

#include "engine/scene/Node.h"

class AdvIconView : public Node {
 public:
  AdvIconView();

 private:
  void refresh();
  void play();
};
