local Identity, Player, Window, Words = require 'shop/Identity', require 'part/Player', require 'part/Window', require 'part/Words'

local ProfileView = {}

function ProfileView:OnInit()
    self.panel = Window.New(self)
    self.showcase = self.panel:Showcase('Stage/Captain')
    self.panel:Button('Migrate', 'MOVE WEALTH', Identity.Migrate)
    self:Hear('RoleChangeInfoTask', self.OnShow)
end

function ProfileView:OnShow()
    local avatar, panel = Player.Avatar(), self.panel
    if not avatar then return end
    local career, level = CS.Config_UnitsBasis.GetData(avatar.HeroId), CS.Config_Exp.GetData(avatar.Level)
    self.showcase:Captain()
    panel:Head('Head', avatar.Photo)
    panel:WritePlain('Name', avatar.Nickname)
    panel:Button('Rename', 'CHANGE NAME', avatar.ChangeInfo and Identity.Rename)
    local title = CS.Config_Title.GetData(avatar.TitleId)
    panel:Write('Career', title and title.Name or career and career.CareerName or '')
    panel:Write('Number', 'Player ' .. avatar.UserId)
    panel:Write('Level', 'Level ' .. avatar.Level)
    panel:Progress('Progress', avatar.Exp, level and level.RoleLevelUpNeedExp or 0, not level and 'The highest there is' or nil)
    panel:Write('Owns/Gold/Amount', Words.Gold(avatar.GambleGold))
    panel:Write('Owns/Gems/Amount', Words.Number(avatar.GambleGem))
end

return ProfileView
