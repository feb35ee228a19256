// Something a C library gave us, given back by the library's own function.
#pragma once

#include <memory>

template <auto giveBack>
struct GiveBack {
  void operator()(auto* thing) const { giveBack(thing); }
};

template <class T, auto giveBack>
using Handle = std::unique_ptr<T, GiveBack<giveBack>>;
