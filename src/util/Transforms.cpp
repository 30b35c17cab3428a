/*
 * Changes one coordinate by reading the whole vector from the transform, altering a copy and
 * setting that back through the transform's own setter.
 */
#include "util/Transforms.h"

namespace game {

using engine::Transform;
using engine::Vector3;

// The pointer to member picks the coordinate, and the vector is a copy: (1, 2, 3) with &Vector3::x
// and 5 gives (5, 2, 3).
static Vector3 With(Vector3 vector, float Vector3::*coordinate, float value) {
    vector.*coordinate = value;
    return vector;
}

void SetX(Transform& transform, float x) { transform.position(With(transform.position(), &Vector3::x, x)); }

void SetY(Transform& transform, float y) { transform.position(With(transform.position(), &Vector3::y, y)); }

void SetLocalX(Transform& transform, float x) {
    transform.localPosition(With(transform.localPosition(), &Vector3::x, x));
}

void SetLocalY(Transform& transform, float y) {
    transform.localPosition(With(transform.localPosition(), &Vector3::y, y));
}

void LocalRescaleX(Transform& transform, float scale) {
    transform.localScale(With(transform.localScale(), &Vector3::x, scale));
}

// Sets the angle instead of adding to it: 90 given twice asks for 90, not 180.
void RotateLocalZ(Transform& transform, float degrees) {
    transform.localAngles(With(transform.localAngles(), &Vector3::z, degrees));
}

}  // namespace game
