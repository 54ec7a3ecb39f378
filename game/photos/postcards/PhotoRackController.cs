/// <summary>Marks what photos hang on side by side.</summary>
public class PhotoRackController : Component;
