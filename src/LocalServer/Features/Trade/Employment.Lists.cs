using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Its lists. A job that has begun names the fish that are still to catch.</summary>
public sealed partial class Employment
{
    void AnswerLists()
    {
        Base.On<CB_GetMyEmployerListReq>(MsgId.CbGetMyEmployerList, (call, _) => call.Reply(OrdersOf(call.Role)));
        Base.On<CB_GetMyBeemployeListReq>(MsgId.CbGetMyBeemployeList, (call, _) => call.Reply(WorkOf(call.Role)));
        Base.On<CB_GetEmployerApplyListReq>(MsgId.CbGetEmployerApplyList, (call, _) => call.Reply(ApplicantsOf(call.Role)));
        Base.On<CB_GetPublishEmployerInfoReq>(MsgId.CbGetPublishEmployerInfo, ListOrders);
        Base.On<CB_GetPublishBeemployeInfoReq>(MsgId.CbGetPublishBeemployeInfo, ListOffers);
        Base.On<CB_GetMyEmployerRecordReq>(MsgId.CbGetMyEmployerRecord, (call, _) => call.Reply(new BC_GetMyEmployerRecordResp
        {
            RecordInfo = { call.Role.Of<Career>().Deals.All },
            TotalDealMoney = (int)Math.Min(call.Role.Of<Career>().Turnover, int.MaxValue),
        }));
    }

    /// <summary>Here and below the target 0 stands for all, and the index counts pages.</summary>
    void ListOrders(Call call, CB_GetPublishEmployerInfoReq request)
    {
        Visited?.Invoke();
        var page = Open.Where(job => request.TargetId == 0 || job.Terms.TargetId == request.TargetId).Reverse().OrderBy(job => request.SortType switch
        {
            ZqPublishEmployerInfoSortType.PriceInc => job.Terms.PerPrice,
            ZqPublishEmployerInfoSortType.CreditInc => job.Terms.NeedCredit,
            ZqPublishEmployerInfoSortType.FightInc => job.Terms.NeedFight,
            _ => 0,
        }).Page(request.BeginIndex);
        var reply = new BC_GetPublishEmployerInfoResp { TotalPage = page.Pages, TargetId = request.TargetId, BeginIndex = page.Index, SortType = request.SortType };
        reply.EmployerList.AddRange(page.Entries.Select(job => new PbEmployerInfo
        {
            OrderGuid = job.Guid,
            RoleGuid = job.Employer.Guid,
            NickName = job.Employer.Name,
            TargetId = job.Terms.TargetId,
            TargetCount = job.Terms.TargetCount,
            NeedFight = job.Terms.NeedFight,
            NeedCredit = job.Terms.NeedCredit,
            PerPrice = job.Terms.PerPrice,
        }));
        call.Reply(reply);
    }

    void ListOffers(Call call, CB_GetPublishBeemployeInfoReq request)
    {
        Visited?.Invoke();
        var page = _offers.Where(offer => offer.Worker.IsOnline && (request.TargetId == 0 || offer.Target == request.TargetId)).Reverse()
            .Select(offer => new PbBeemployeInfo
            {
                RoleGuid = offer.Worker.Guid,
                NickName = offer.Worker.Name,
                TargetId = offer.Target,
                PerPrice = offer.Wage,
                FightVal = ScoreOf(offer.Worker),
                CreditVal = offer.Worker.Of<Career>().Credit,
            }).OrderBy(offer => request.SortType switch
            {
                ZqPublishBeemployeInfoSortType.PriceInc => offer.PerPrice,
                ZqPublishBeemployeInfoSortType.FightInc => offer.FightVal,
                ZqPublishBeemployeInfoSortType.CreditInc => offer.CreditVal,
                _ => 0,
            }).Page(request.BeginIndex);
        call.Reply(new BC_GetPublishBeemployeInfoResp
        {
            TotalPage = page.Pages,
            BeemployeList = { page.Entries },
            TargetId = request.TargetId,
            BeginIndex = page.Index,
            SortType = request.SortType,
        });
    }

    BC_GetMyEmployerListResp OrdersOf(Role employer)
    {
        var orders = new BC_GetMyEmployerListResp();
        foreach (var job in _jobs.Where(job => job.Employer == employer))
        {
            if (job.Worker == null)
                orders.PublishInfo.Add(new PbMyPublishEmployerInfo { OrderGuid = job.Guid, TargetId = job.Terms.TargetId, TargetCount = job.Left, PerPrice = job.Terms.PerPrice });
            else
                orders.ExecuteInfo.Add(new PbMyExecuteEmployerInfo { OrderGuid = job.Guid, TargetId = job.Terms.TargetId, TargetCount = job.Left, BeginTime = job.Began });
        }
        return orders;
    }

    BC_GetMyBeemployeListResp WorkOf(Role worker)
    {
        var work = new BC_GetMyBeemployeListResp();
        if (OfferOf(worker) is { } offer)
            work.PublishList.Add(new PbMyPublishBeemployeInfo { TargetId = offer.Target, PerPrice = offer.Wage });
        if (JobOf(worker) is { } job)
            work.ExecuteInfo.Add(new PbMyExecuteBeemployeInfo { TargetId = job.Terms.TargetId, TargetCount = job.Left, BeginTime = job.Began });
        return work;
    }

    BC_GetEmployerApplyListResp ApplicantsOf(Role employer) => new()
    {
        ApplyList =
        {
            Open.Where(job => job.Employer == employer).SelectMany(job => job.Applicants, (job, role) => new PbEmployerApplyInfo
            {
                RoleGuid = role.Guid, TargetId = job.Terms.TargetId, Level = role.Level, HeroId = role.RoleType, NickName = role.Name,
            }),
        },
    };
}
