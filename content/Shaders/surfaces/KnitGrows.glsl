// Wool on its way down over a thing.
#define GROWS
#include Knit
