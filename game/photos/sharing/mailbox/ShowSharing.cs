/// <summary>Shows photos right here.</summary>
public class ShowSharing : SocialMediaDestination
{
    protected override string Subtitle => "To whoever passes by";
}
