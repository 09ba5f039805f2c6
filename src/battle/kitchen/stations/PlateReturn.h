#pragma once

namespace brigade
{

class AbstractMoveable;
class Food;
class Station;
class UtensilPlate;

/// What customer tables and lucky cats do with the plates that they are served.
class PlateReturn
{
public:
    /// The food on top of a container; null for anything else.
    static Food* DishOn(AbstractMoveable* content);
    /// Removes the meal, and leaves the plate dirty if its team has a sink.
    static void Empty(UtensilPlate& plate);
    /// Empties the plate and moves it under the home's stack. Without a home it is released.
    static void Send(UtensilPlate& plate, Station& from, Station* home);
};

} // namespace brigade
