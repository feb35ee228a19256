// What one can type into, and the Tab key leads to.
#pragma once

class Focusable {
 public:
  virtual void focus() = 0;

 protected:
  ~Focusable() = default;
};
