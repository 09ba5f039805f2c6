#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// The customer-service SDK.
class CustomerService : public Port<CustomerService>
{
public:
    /// Its name and version.
    virtual std::string Version() { return "none"; }

    virtual void Init(const std::string& /*appKey*/, const std::string& /*domain*/, const std::string& /*appId*/) {}

    /// May come before Init.
    virtual void SetLanguage(const std::string& /*language*/) {}
    virtual void SetUser(const std::string& /*id*/, const std::string& /*name*/, const std::string& /*serverId*/) {}
    virtual void ShowFAQs() {}
};

} // namespace brigade
