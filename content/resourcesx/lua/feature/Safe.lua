local Places, Views = require 'Places', require 'Views'

Views.Safe = 242031

Places.Add { name = 'Safe', icon = 'UI/Safe/safe', side = 'Right', order = 40, view = Views.Safe }
