#pragma once

namespace brigade::physics
{

class Fixture;
class Joint;

/// Notified of joints and fixtures that are destroyed together with their body.
class IDestructionListener
{
public:
    virtual ~IDestructionListener() = default;

    virtual void SayGoodbye(Joint& joint) = 0;
    virtual void SayGoodbye(Fixture& fixture) = 0;
};

} // namespace brigade::physics
