// Reference-counted objects. A shared class derives from Object, and make() creates it:
//   Ref<T>      keeps the object alive, like std::shared_ptr
//   Weak<T>     doesn't, and is null once the object is deleted, like std::weak_ptr
//   AliveCheck  only tells whether the object is still alive
//
// The counter isn't thread-safe: only the main thread may use an Object.
#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

class Object {
 public:
  Object(const Object&) {}
  Object& operator=(const Object&) { return *this; }

 protected:
  Object() = default;
  virtual ~Object() { endLife(); }

 private:
  template <class T>
  friend class Ref;
  friend class AliveCheck;

  // Shared by the object and its AliveChecks. Deleted with the last of them.
  struct Life {
    bool isAlive = true;
    int watcherCount = 0;
  };

  // A Ref made in a destructor can't delete the object again.
  static constexpr int kDyingCount = -1'000'000;

  void retain() const { ++refCount_; }
  void release() const {
    if (--refCount_ != 0) return;
    endLife();
    delete this;
  }
  void endLife() const {
    refCount_ = kDyingCount;
    if (!life_) return;
    life_->isAlive = false;
    if (life_->watcherCount == 0) delete life_;
    life_ = nullptr;
  }
  Life* life() const {
    static Life deadLife{false, 1};
    if (refCount_ < 0) return &deadLife;
    if (!life_) life_ = new Life;
    return life_;
  }

  mutable int refCount_ = 1;  // the first reference, which make() takes over
  mutable Life* life_ = nullptr;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  explicit Ref(T* object) : object_(object) { retain(); }
  Ref(const Ref& other) : object_(other.object_) { retain(); }
  Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(const Ref<U>& other) : object_(other.get()) {
    retain();
  }
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(Ref<U>&& other) noexcept : object_(other.detach()) {}
  ~Ref() { release(); }
  Ref& operator=(Ref other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  T* get() const { return object_; }
  T* operator->() const { return object_; }
  T& operator*() const { return *object_; }
  explicit operator bool() const { return object_ != nullptr; }
  bool isOnlyRef() const { return object_ && static_cast<const Object*>(object_)->refCount_ == 1; }
  bool operator==(const Ref& other) const { return object_ == other.object_; }
  bool operator==(const T* other) const { return object_ == other; }

  // Takes over the first reference of a new object. Only for make().
  static Ref adopt(T* object) {
    Ref ref;
    ref.object_ = object;
    return ref;
  }
  T* detach() { return std::exchange(object_, nullptr); }

 private:
  void retain() const {
    if (object_) static_cast<const Object*>(object_)->retain();
  }
  void release() const {
    if (object_) static_cast<const Object*>(object_)->release();
  }

  T* object_ = nullptr;
};

template <class T, class... Args>
Ref<T> make(Args&&... args) {
  return Ref<T>::adopt(new T(std::forward<Args>(args)...));
}

// Tells whether an object is still alive. For null it always says yes, so that a callback without
// an owner is never dropped.
class AliveCheck {
 public:
  AliveCheck() = default;
  AliveCheck(const Object* object) {
    if (!object) return;
    life_ = object->life();
    ++life_->watcherCount;
  }
  AliveCheck(const AliveCheck& other) : life_(other.life_) {
    if (life_) ++life_->watcherCount;
  }
  AliveCheck(AliveCheck&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
  ~AliveCheck() {
    if (life_ && --life_->watcherCount == 0 && !life_->isAlive) delete life_;
  }
  AliveCheck& operator=(AliveCheck other) noexcept {
    std::swap(life_, other.life_);
    return *this;
  }

  bool alive() const { return !life_ || life_->isAlive; }
  bool isFor(const Object* object) const { return object && life_ && object->life_ == life_; }

 private:
  Object::Life* life_ = nullptr;
};

template <class T>
class Weak {
 public:
  Weak() = default;
  Weak(T* object) : object_(object), check_(object) {}
  Weak(const Ref<T>& ref) : Weak(ref.get()) {}

  T* get() const { return check_.alive() ? object_ : nullptr; }
  T* operator->() const { return get(); }
  explicit operator bool() const { return get() != nullptr; }

 private:
  T* object_ = nullptr;
  AliveCheck check_;
};
