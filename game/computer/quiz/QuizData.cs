/// <summary>A quiz without right answers: what one says leads to one of its results.</summary>
public class QuizData : Asset
{
    [Authored] public string Title = "";
    [Authored] public QuizQuestionData[] Questions = [];
    [Authored] public QuizResultData[] Results = [];

    /// <summary>For each way to answer the number of its result. The first answer is the highest bit.</summary>
    [Authored] public int[] ResultLookup = [];
}

public class QuizQuestionData
{
    public string Question = "";
    public QuizQuestionChoiceData[] Choices = [];
}

public class QuizQuestionChoiceData
{
    public string Caption = "";
    public Sprite Sprite;
}

public class QuizResultData
{
    public string Name = "", Details = "";
    public Sprite Sprite;
}
