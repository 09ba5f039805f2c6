#pragma once

namespace brigade::physics
{

class ContactSolver
{
};

} // namespace brigade::physics
