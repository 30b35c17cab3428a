#pragma once

#include "ui/binding/AInjectableSource.h"

/// Components that show a property of the nearest view above that has properties. They stand on what shows it.
namespace game {

/// Where a property is found. A misspelt name is a mistake in the view's file.
struct BoundProperty {
    engine::Ref<AInjectableSource> source;
    std::string name;
};

class ABinder : public engine::Component {
public:
    static const engine::ComponentClass type;

    const std::string& propertyName() const { return _property.name; }

private:
    /// A value of another type than it can show is shown as nothing.
    virtual void Bind(const BoundValue& value) = 0;

    void OnStarted() override;
    void Update();

    BoundProperty _property;
    engine::Subscription _changes;
};

}  // namespace game
