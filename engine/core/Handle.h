// A smart pointer for an object of a C library. It frees the object with the library's own
// function: Handle<BIO, BIO_free>.
#pragma once

#include <memory>

template <auto giveBack>
struct GiveBack {
  void operator()(auto* thing) const { giveBack(thing); }
};

template <class T, auto giveBack>
using Handle = std::unique_ptr<T, GiveBack<giveBack>>;
