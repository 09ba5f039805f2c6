#pragma once

#include "framework/ClientServices.h"

namespace brigade
{

/// Base of a test's own client, which the framework asks while it lives.
class PluggedClient : public ClientServices
{
public:
    PluggedClient() { Plug(this); }
    ~PluggedClient() override { Plug(nullptr); }
};

} // namespace brigade
