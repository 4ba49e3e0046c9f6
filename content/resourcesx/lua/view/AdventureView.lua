local Fight, Window, Words = require 'battle/Fight', require 'part/Window', require 'part/Words'

local AdventureView = {}

local KING, LINE_SECONDS = 282027, 4

function AdventureView:OnInit()
    local row, panel = CS.Config_Scene.GetData(Fight.COVE), Window.New(self, 'Adventure')
    self.panel, self.king = panel, panel:Showcase('King')
    panel:Write('Name', row.SceneName)
    panel:Write('About', row.SceneDes)
    panel:Items('Reward', Fight.Award(row.UID))
    panel:Button('Go', 'SET OUT', function() CS.NylGameCore.Instance.SceneMgr:LoadSceneWithLoadingPanel(row.UID, 0) end)
    self:Hear('BattleCompleteRecordSync', self.ShowRecords)
    self:Hear('BatteCompleteNewRecordSync', self.Renew)
end

function AdventureView:OnShow()
    self:Taunt()
    self:Every(LINE_SECONDS, self.Taunt)
    self:ShowRecords()
end

function AdventureView:Fetch()
    CS.Gate.Instance:GetBattleCompleteRecords()
end

-- The king says his lines in turn, and waves his claws to each.
function AdventureView:Taunt()
    local king = CS.Config_MonsterBasis.GetData(KING)
    local lines = CS.Config_NpcTalk.GetData(king.TalkId).TalkInfo.NpcTalkInfo
    self.line = ((self.line or -1) + 1) % #lines
    self.panel:Write('Speech/Words', lines[self.line].TalkDetails)
    self.king:Figure(KING, king.MonsterModle, 'Warn')
end

function AdventureView:ShowRecords()
    local records = CS.Gate.Instance.BattleCompleteRecords
    for kind, teams in pairs { First = records.FirstCompleteRecords, Fastest = records.FastestCompleteRecords } do
        local line, team, names = self.panel:At('Records/' .. kind), teams:ContainsKey(Fight.COVE) and teams[Fight.COVE], {}
        for _, member in pairs(team and team.Members or {}) do names[#names + 1] = member.Nick end
        line:Write('Kind', kind)
        line:WritePlain('Names', team and table.concat(names, ', ') or 'Nobody yet')
        line:Write('Time', team and Words.TimeLeft(team.FinishTime) or '')
    end
end

return AdventureView
