// A smart pointer for an object of a C library. It frees the object with the library's own
// function: Handle<BIO, BIO_free>.
#pragma once

#include <memory>

template <auto release>
struct Releaser {
  void operator()(auto* object) const { release(object); }
};

template <class T, auto release>
using Handle = std::unique_ptr<T, Releaser<release>>;
