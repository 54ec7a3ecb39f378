/*
 * Fills the debug window's first page with a button for each page in two authored lists, and
 * provides the slider row that other pages can use. A click on a menu button goes to
 * DebugHelperViewManager, which does the actual turning of pages. The slider row talks only to its
 * own controls; its virtual methods let a subclass change the text or what a reset does.
 */
namespace QuillfenVRTools.DebugHelper;

/// <summary>The first page: a button for each of the others.</summary>
public class DebugHelperMainMenu : Component
{
    [Authored] private Button _buttonPrefab;
    [Authored] private SceneObject _contentRoot;
    [Authored] private DebugHelperView[] _corePages = [], _projectSpecificPages = [];

    protected override void OnCreated()
    {
        foreach (var page in _projectSpecificPages.Concat(_corePages))
        {
            var button = _buttonPrefab.Copy(_contentRoot.Transform);
            button.SceneObject.SetActive(true);
            (button.Text, button.IsUsable) = (page.EditorOnly ? $"{page.Title}\n(Editor Only)" : page.Title, !page.EditorOnly);
            // The manager is looked up at the click and not here, so this menu may be created
            // before the manager has set its Instance.
            button.OnClicked += _ => DebugHelperViewManager.Instance.OpenView(page);
        }
    }
}

/// <summary>A row with a slider, its value, and perhaps a button that sets it back.</summary>
public class DebugHelperSlider : Component
{
    [Authored] private Slider _slider;
    [Authored] private Label _valueLabel;
    [Authored] private Button _resetButton;
    [Authored] private float _defaultValue = 1f;

    public Slider Slider => _slider;
    public Button ResetButton => _resetButton;
    public float DefaultValue => _defaultValue;

    protected override void OnCreated()
    {
        // Called once by hand, because the label would otherwise keep its authored text until the
        // slider first moves. A value of 0.5 reads "0.50" in any culture.
        OnSliderValueChanged(_slider.Value);
        _slider.OnChanged += OnSliderValueChanged;
        if (_resetButton != null) _resetButton.OnClicked += OnResetButtonClick;
    }

    protected override void OnDestroyed()
    {
        if (_slider) _slider.OnChanged -= OnSliderValueChanged;
        if (_resetButton) _resetButton.OnClicked -= OnResetButtonClick;
    }

    /// <summary>
    /// Changes only what a later reset goes back to; the slider itself stays where it is.
    /// </summary>
    public virtual void SetDefault(float value) => _defaultValue = value;
    protected virtual void OnSliderValueChanged(float value) => _valueLabel.Text = FormattableString.Invariant($"{value:F2}");
    protected virtual void OnResetButtonClick(Button button) => _slider.Value = _defaultValue;
}
