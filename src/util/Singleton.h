#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/scene/Stage.h"
#include "util/Logger.h"
#include "util/TypeName.h"

namespace game {

/// A component of which the game needs exactly one.
template <class T>
class Singleton : public engine::Component {
public:
    /// The one in the scenes, made when first asked for. Null once it has been destroyed, until a scene has another.
    static T* Instance();

private:
    inline static engine::Ref<T> _instance;
    inline static bool _wasMade = false;
};

template <class T>
T* Singleton<T>::Instance() {
    if (_instance) return _instance.get();

    static const Logger logger(typeid(T));
    engine::Stage& stage = engine::Stage::current();
    const std::vector<T*> found = stage.FindAll<T>();
    if (found.size() > 1)
        logger.Error(
            "Something went really wrong - there should never be more than 1 singleton! Reopening the scene "
            "might fix it.");
    if (!found.empty()) {
        _instance = found.front();
        logger.Debug("Using instance already created: {0}", _instance->object().name());
    } else if (_wasMade) {
        logger.Warning("Instance '{0}' already destroyed on application quit. Won't create again - returning null.",
                       TypeName(typeid(T)));
    } else {
        auto& object = engine::SceneObject::Create("(singleton) " + TypeName(typeid(T)));
        _instance = object.AddComponent<T>();
        stage.Keep(object);
        logger.Debug("An instance of {0} is needed in the scene, so '{1}' was created with DontDestroyOnLoad.",
                     TypeName(typeid(T)), object.name());
    }
    _wasMade = true;
    return _instance.get();
}

}  // namespace game
