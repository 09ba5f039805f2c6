#pragma once

#include <string>
#include <utility>

namespace brigade
{

/// The chart that the next tutorial battle runs. The preloader stores it.
class GraphContent
{
public:
    static void SetContent(std::string name, std::string text)
    {
        sName = std::move(name);
        sContent = std::move(text);
    }

    static const std::string& Name() { return sName; }
    static const std::string& Content() { return sContent; }

private:
    static inline std::string sName;
    static inline std::string sContent;
};

} // namespace brigade
