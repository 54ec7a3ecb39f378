/*
 * Offers one field for each way of tying a field's display to another field's value. The first
 * group holds the controlling values, and the second names one of them in its attribute, with the
 * value or type to compare against. No method reads these fields.
 */
namespace QuillfenVR.Testing;

/// <summary>Shows an editor's user what <see cref="ShowWithValueAttribute"/> can do. Does nothing in the game.</summary>
public class ShowWithValuePropertiesDemo : Component
{
    [Authored] private bool showMore = true;
    [Authored] private bool allowEditing;
    [Authored] private float slider = 0.5f;
    [Authored] private DoesNothingEnum choice;
    [Authored] private Component someObject;

    /// <summary>
    /// With no value given, the condition is that showMore is true; nameof keeps the link intact
    /// when the field is renamed.
    /// </summary>
    [Authored, ShowWithValue(nameof(showMore))] private string whenTrue = "I appear while 'show more' is on";
    [Authored, ShowWithValue(nameof(showMore), false)] private string whenFalse = "I appear while 'show more' is off";
    [Authored, ShowWithValue(nameof(allowEditing), disableInsteadOfHide = true)] private string whenEditable = "I can be edited while 'allow editing' is on";
    /// <summary>
    /// The slider starts at exactly 0.5, which is not above 0.5, so this begins hidden.
    /// </summary>
    [Authored, ShowWithValue(nameof(slider), 0.5f, ShowWithValueAttribute.ComparisonType.GreaterThan)] private string whenHigh = "I appear above 0.5";
    /// <summary>
    /// The choice starts at A, which is 0, while B is 1, so this begins hidden.
    /// </summary>
    [Authored, ShowWithValue(nameof(choice), (int)DoesNothingEnum.B)] private string whenB = "I appear for B";
    [Authored, ShowWithValue(nameof(someObject), typeof(Transform))] private string whenTransform = "I appear for a transform";
    [Authored, ShowWithValue(nameof(showMore))] private MySerializedTestClass nested = new();
    [Authored, ShowWithValue(nameof(showMore))] private int[] numbers = [0, 1, 2];

    public enum DoesNothingEnum { A, B, C }

    public class MySerializedTestClass
    {
        public float aFloat = 3.14f;
        public string aString = "classString";
    }
}
