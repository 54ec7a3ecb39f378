/*
 * Binds the generic collection zone to living things and adds nothing of its own.
 */
using QuillfenVR;

public class LivingThingCollectionZone : GenericPropertyItemCollectionZone<LivingThingController>;
