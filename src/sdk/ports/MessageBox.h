#pragma once

#include "core/Console.h"
#include "core/Port.h"

#include <string>

namespace brigade
{

/// The desktop's message box, which waits until it is closed. Without a screen to show it on, it is an error line.
class MessageBox : public Port<MessageBox>
{
public:
    virtual void Show(const std::string& title, const std::string& message)
    {
        Console::Write(LogLevel::Error, title + ": " + message);
    }
};

} // namespace brigade
