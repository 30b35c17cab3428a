#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

/// Ends what it stands for when it is destroyed, or before.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : _end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : _end(std::exchange(other._end, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        std::swap(_end, other._end);
        other.End();
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (const auto end = std::exchange(_end, nullptr)) end();
    }
    /// Lets it run for as long as its source does.
    void Forget() { _end = nullptr; }
    explicit operator bool() const { return _end != nullptr; }

private:
    std::function<void()> _end;
};

class Subscriptions {
public:
    void operator+=(Subscription subscription) { _subscriptions.push_back(std::move(subscription)); }
    void End() { std::exchange(_subscriptions, {}).clear(); }
    std::size_t count() const { return _subscriptions.size(); }

private:
    std::vector<Subscription> _subscriptions;
};

}  // namespace engine
