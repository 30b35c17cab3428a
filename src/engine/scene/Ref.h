#pragma once

#include <memory>

namespace engine {

/// What others may hold over frames, through a Ref, without keeping it from being destroyed.
class Referable {
public:
    Referable() : _life(std::make_shared<char>()) {}
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

protected:
    ~Referable() = default;
    /// From now on every Ref reads as absent.
    void EndLife() { _life.reset(); }

private:
    template <class T>
    friend class Ref;

    std::shared_ptr<const void> _life;
};

/// A scene object, component or other Referable, or nothing once that has been destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target) : _target(&target), _life(target._life) {}
    Ref(T* target) {
        if (target) *this = Ref(*target);
    }

    T* get() const { return _life.expired() ? nullptr : _target; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }

private:
    T* _target = nullptr;
    std::weak_ptr<const void> _life;
};

}  // namespace engine
