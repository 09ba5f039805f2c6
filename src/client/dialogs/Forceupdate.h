#pragma once

namespace brigade
{

/// Tells the player that this package is too old to play with.
class Forceupdate
{
public:
    /// Opens the dialog that leads to the store, if the device has one, or quits.
    static void ShowPanel();
};

} // namespace brigade
