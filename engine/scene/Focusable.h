// A text field that the Tab key can select.
#pragma once

class Focusable {
 public:
  virtual void focus() = 0;

 protected:
  ~Focusable() = default;
};
