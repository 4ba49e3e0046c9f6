using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>An order to catch so many fish of one kind. Its employer has paid for all of them beforehand.</summary>
public sealed class Job(long guid, Role employer, CB_EmployerPublishReq terms)
{
    public long Guid { get; } = guid;

    public Role Employer { get; } = employer;

    public CB_EmployerPublishReq Terms { get; } = terms;

    /// <summary>The gold that it holds.</summary>
    public int Deposit => Terms.TargetCount * Terms.PerPrice;

    /// <summary>None while it is published.</summary>
    public Role? Worker { get; internal set; }

    /// <summary>For one fish: what the order offers or, if the employer has come to the worker, what he has asked.</summary>
    public int Wage { get; internal set; }

    public int Caught { get; internal set; }

    public int Left => Terms.TargetCount - Caught;

    public long Began { get; internal set; }

    internal List<Role> Applicants { get; } = [];
}
