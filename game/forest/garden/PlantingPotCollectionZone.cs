/*
 * Binds the generic collection zone to planting pots and adds nothing.
 */
using QuillfenVR;

public class PlantingPotCollectionZone : GenericPropertyItemCollectionZone<PlantingPot>;
