/*
 * Rebuilds a text each frame from the zone's current entries, with the colliders of an item on one
 * line below its name.
 */
using System.Text;

namespace QuillfenVR.Testing;

/// <summary>Writes down which items are in a zone, and by which colliders.</summary>
public class Test_PhysicsItemCollectionZone : Component
{
    [Authored] private BaseCollectionZone triggerEvents;
    [Authored] private Text textMesh;

    protected override void OnFrame()
    {
        var text = new StringBuilder();
        foreach (var entry in triggerEvents.ActivePhysicsItemsTriggerInfo)
        {
            text.Append(entry.PhysicsItem.Name).Append('\n');
            // A collider may be gone while still listed, so it is checked before its name is read.
            foreach (var collider in entry.CollidersInside) text.Append("  -").Append(collider == null ? "null" : collider.Name);
            if (entry.CollidersInside.Count > 0) text.Append('\n');
        }
        textMesh.Value = text.ToString();
    }
}
