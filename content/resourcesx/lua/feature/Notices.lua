local Notices = require 'part/Notices'

-- A change of scene closes all views.
return { OnEnterScene = Notices.Show }
