using QuillfenVR;

/// <summary>A quiz, to be plugged into the answer stand.</summary>
public class TriviaCartridge : Component
{
    public class QuestionAndAnswer
    {
        /// <summary>The question as the quizmaster asks it.</summary>
        [Authored] public BotActionData VOClip;

        /// <summary>The question as one reads it.</summary>
        [Authored] public string Question = "";

        /// <summary>One for each button.</summary>
        [Authored] public string[] Answers = [];
        [Authored] public int CorrectAnswerIndex;
    }

    [Authored] private QuestionAndAnswer[] quizData = [];

    public QuestionAndAnswer[] QuizData => quizData;

    /// <summary>A cartridge still plays after it was waffled.</summary>
    public static TriviaCartridge Of(WorldItem item) =>
        item.Get<TriviaCartridge>() ?? item.GetPropertyItem<WaffleItem>()?.WaffledItemState.GetPrefab().Get<TriviaCartridge>();
}
