#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// The system's clipboard. Without a window the text stays within the process.
class Clipboard : public Port<Clipboard>
{
public:
    virtual std::string Text() const { return mText; }
    virtual void SetText(const std::string& text) { mText = text; }

private:
    std::string mText;
};

} // namespace brigade
