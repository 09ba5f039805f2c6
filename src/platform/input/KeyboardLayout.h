#pragma once

#include "core/Port.h"
#include "platform/input/Key.h"

#include <string>

namespace brigade
{

/// What the player's keyboard has printed on its keys. Without a window it is a US keyboard.
class KeyboardLayout : public Port<KeyboardLayout>
{
public:
    /// Of a letter key; empty for any other.
    virtual std::string LetterOn(Key key) const
    {
        return key < Key::A || key > Key::Z ? "" : std::string(1, static_cast<char>('A' + int(key) - int(Key::A)));
    }
};

} // namespace brigade
