namespace Game;

/// <summary>Spawns a tame animal that walks along a closed path forever, and stops at some points to idle, rest or eat.</summary>
public class AnimalPatrol : Component
{
    private const string ContainerName = "Animal";

    /// <summary>How far ahead on the path the animal looks, as a fraction (0 to 1) of the path's length.</summary>
    private const float LookAhead = 0.01f;

    public AnimalType animalType;

    /// <summary>Points of the path, in walking order.</summary>
    public List<PatrolPoint> patrolPoints = [];

    /// <summary>Base speed of fish. The other kinds of animals have fixed speeds.</summary>
    public float defaultSpeed = 0.1f;

    /// <summary>Index of the last point that the animal has reached.</summary>
    [NotAuthored] public int currentPointIndex;
    [NotAuthored] public SceneObject? animalInstance;

    /// <summary>Approximate number of path segments that the animal covers per second, regardless of their length.</summary>
    [NotAuthored] public float animalSpeed;
    [NotAuthored] public Tween movementSequence;
    [NotAuthored] public Animator? animator;

    private (string Template, float Speed) Kind => animalType switch
    {
        AnimalType.Dog => ("AnimalDog", 0.1f),
        AnimalType.Cat => ("AnimalCat", 0.15f),
        AnimalType.AnimalSheep => ("AnimalSheep", 0.05f),
        AnimalType.RabbitA => ("AnimalRabbitA", 0.11f),
        AnimalType.RabbitB => ("AnimalRabbitB", 0.11f),
        AnimalType.Shark => ("AnimalShark", 0.08f),
        _ => ("AnimalFish", defaultSpeed),
    };

    protected override void FirstFrame()
    {
        SetAnimalSpeed();
        if (patrolPoints.Count > 0)
            this.WhenHeroIsHere(HeroSpawnOrder.World, () => Begin().Forget());
    }

    protected override void Destroyed() => movementSequence.Stop();

    public void SetAnimalSpeed() => animalSpeed = Kind.Speed * Rng.Between(0.9f, 1.1f) * 1.9f;

    private async Task Begin()
    {
        await Spawn();
        if (animalInstance.Alive())
            Walk();
    }

    private async Task Spawn()
    {
        var container = (Object.Find(ContainerName) ?? SceneObject.Create(ContainerName, Transform)).Transform;
        container.Position = patrolPoints[0].Transform.Position;
        foreach (var old in container.Children.ToArray())
            old.Object.Destroy();
        var created = await ST.ContentManager.InstantiatePrefab(Kind.Template, container.Position, parent: container);
        if (!this.Alive())
        {
            created?.Destroy();
            return;
        }
        animalInstance = created;
        animator = created?.GetInChildren<Animator>();
    }

    private void Walk()
    {
        PlayRunAnimation();
        WalkRound();
    }

    private void WalkRound()
    {
        var remainingPoints = patrolPoints.Skip(1).Select(point => point.Transform.Position).ToList();
        animalInstance!.Transform.Position = patrolPoints[0].Transform.Position;
        movementSequence = animalInstance.Transform
            .TweenPath(remainingPoints, (patrolPoints.Count + 1) / animalSpeed, isClosed: true, lookAhead: LookAhead, onPoint: i => OnReachPoint(i + 1))
            .Ease(Ease.Linear).OnEnd(WalkRound);
        OnReachPoint(0);
    }

    private void OnReachPoint(int index)
    {
        if (index >= patrolPoints.Count)
            return;
        currentPointIndex = index;
        switch (patrolPoints[index].animationType)
        {
            case AnimalPatrolPointAnimation.Idle:
                PlayAnimation("Idle", 5);
                break;
            case AnimalPatrolPointAnimation.Rest:
                PlayAnimation("Rest", 12);
                break;
            case AnimalPatrolPointAnimation.Eat:
                PlayAnimation("Eat", 7);
                break;
        }
    }

    /// <param name="waitTime">Base duration of the pause in seconds. The animal stops for about 1.5 times as long.</param>
    public void PlayAnimation(string animationName, float waitTime)
    {
        FadeTo(animationName, 1);
        PauseMovement(Rng.Between(waitTime - 1, waitTime + 1) * 1.5f);
    }

    public void PauseMovement(float waitTime)
    {
        if (!movementSequence.IsRunning)
            return;
        movementSequence.Pause();
        this.CallAfter(() =>
        {
            PlayRunAnimation();
            movementSequence.Resume();
        }, waitTime);
    }

    public void PlayRunAnimation() => FadeTo("Run", 0.5f);

    private void FadeTo(string state, float seconds)
    {
        if (animator.Alive())
            animator.CrossFade(state, seconds);
    }
}
