#pragma once

namespace brigade
{

/// The numbered steps of the start-up. Those above 100 are failures and side paths.
enum class LOG_POINT : int
{
#define BRIGADE_LOG_POINT(number, name, event) name = number,
#include "client/config/LogPoint.inc"
#undef BRIGADE_LOG_POINT
};

} // namespace brigade
