/*
 * Starts an object's next life, and deals out the bits that cache class checks.
 */
#include "battle/entities/AbstractGuidObject.h"

#include <utility>

namespace brigade
{

void AbstractGuidObject::BeginLife()
{
    ++mLife;
    mAlive = true;
    mGuid = 0;
}

uint64_t AbstractGuidObject::NextClassBit()
{
    static uint64_t next = 1;
    return std::exchange(next, next << 1);
}

} // namespace brigade
