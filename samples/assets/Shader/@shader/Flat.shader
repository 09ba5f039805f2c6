Flat
