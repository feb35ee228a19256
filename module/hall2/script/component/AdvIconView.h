// A button for watching an advert and getting a reward. It shows the time until the next advert.
// Players with much gold get no reward. For games that show adverts: no screen uses it yet.
#pragma once

#include "engine/node/Node.h"

class AdvIconView : public Node {
 public:
  AdvIconView();

 private:
  void refresh();
  void playAdvert();
};
