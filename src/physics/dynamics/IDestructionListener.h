#pragma once

namespace brigade::physics
{

class Fixture;
class Joint;

/// Hears of joints and fixtures that go because their body is destroyed.
class IDestructionListener
{
public:
    virtual ~IDestructionListener() = default;

    virtual void SayGoodbye(Joint& joint) = 0;
    virtual void SayGoodbye(Fixture& fixture) = 0;
};

} // namespace brigade::physics
