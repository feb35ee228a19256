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
  virtual ~Object() { markDeleted(); }

 private:
  template <class T>
  friend class Ref;
  friend class AliveCheck;

  // Shared by the object and its AliveChecks. Deleted with the last of them.
  struct AliveState {
    bool isAlive = true;
    int aliveCheckCount = 0;
  };

  // A Ref made in a destructor can't delete the object again.
  static constexpr int kDeletedRefCount = -1'000'000;

  void retain() const { ++refCount_; }
  void release() const {
    if (--refCount_ != 0) return;
    markDeleted();
    delete this;
  }
  void markDeleted() const {
    refCount_ = kDeletedRefCount;
    if (!aliveState_) return;
    aliveState_->isAlive = false;
    if (aliveState_->aliveCheckCount == 0) delete aliveState_;
    aliveState_ = nullptr;
  }
  AliveState* aliveState() const {
    static AliveState deletedState{false, 1};
    if (refCount_ < 0) return &deletedState;
    if (!aliveState_) aliveState_ = new AliveState;
    return aliveState_;
  }

  mutable int refCount_ = 1;  // the first reference, which make() takes over
  mutable AliveState* aliveState_ = nullptr;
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
    aliveState_ = object->aliveState();
    ++aliveState_->aliveCheckCount;
  }
  AliveCheck(const AliveCheck& other) : aliveState_(other.aliveState_) {
    if (aliveState_) ++aliveState_->aliveCheckCount;
  }
  AliveCheck(AliveCheck&& other) noexcept
      : aliveState_(std::exchange(other.aliveState_, nullptr)) {}
  ~AliveCheck() {
    if (aliveState_ && --aliveState_->aliveCheckCount == 0 && !aliveState_->isAlive)
      delete aliveState_;
  }
  AliveCheck& operator=(AliveCheck other) noexcept {
    std::swap(aliveState_, other.aliveState_);
    return *this;
  }

  bool isAlive() const { return !aliveState_ || aliveState_->isAlive; }
  bool isFor(const Object* object) const {
    return object && aliveState_ && object->aliveState_ == aliveState_;
  }

 private:
  Object::AliveState* aliveState_ = nullptr;
};

template <class T>
class Weak {
 public:
  Weak() = default;
  Weak(T* object) : object_(object), aliveCheck_(object) {}
  Weak(const Ref<T>& ref) : Weak(ref.get()) {}

  T* get() const { return aliveCheck_.isAlive() ? object_ : nullptr; }
  T* operator->() const { return get(); }
  explicit operator bool() const { return get() != nullptr; }

 private:
  T* object_ = nullptr;
  AliveCheck aliveCheck_;
};
