// Owns one reference to a COM object.
#pragma once
#include <utility>

template <class T> class com_pointer {
  public:
    com_pointer() = default;
    com_pointer(const com_pointer &) = delete;
    com_pointer &operator=(const com_pointer &) = delete;
    ~com_pointer() { reset(); }

    void reset() {
        if (object) std::exchange(object, nullptr)->Release();
    }
    T **out() { // for the functions that create objects
        reset();
        return &object;
    }
    operator T *() const { return object; }
    T *operator->() const { return object; }

  private:
    T *object = nullptr;
};
