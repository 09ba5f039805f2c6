#pragma once

#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <utility>

namespace brigade
{

/// Moves the object in its parent's x and y from one point to another, and with `loop` back and forth.
class MoveAnim final : public Component
{
public:
    Vector2 startPos;
    Vector2 endPos;
    float speed = 5; ///< units a fixed step
    bool loop = false;

protected:
    void Describe(Fields& fields) override
    {
        fields("startPos", startPos);
        fields("endPos", endPos);
        fields("speed", speed);
        fields("loop", loop);
    }

    void Start() override
    {
        _curPos = _startPos = {startPos.x, startPos.y, 0};
        _targetPos = {endPos.x, endPos.y, 0};
        GetTransform().SetLocalPosition(_curPos);
    }

    void FixedUpdate() override
    {
        if (_break)
            return;
        if (Length(_targetPos - _curPos) > speed * 1.5F)
            _curPos = _curPos + Normalized(_targetPos - _startPos) * speed;
        else
        {
            _curPos = _targetPos;
            std::swap(_startPos, _targetPos);
            _break = !loop;
        }
        GetTransform().SetLocalPosition(_curPos);
    }

private:
    Vector3 _startPos;
    Vector3 _targetPos;
    Vector3 _curPos;
    bool _break = false;
};

} // namespace brigade
