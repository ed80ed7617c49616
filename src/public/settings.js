// The settings of the technicians' deployment: everybody who signs in by password uses the technician app.
// docs/deploying.md explains each name. Here all services are on the demo site.
var APP_NAME = 'TECHNICIAN'
var APP_TYPE = 'APP'
var APP_ROLES = ['admin', 'groundstaff', 'supervisor']
var APP_CODE = 'telmoro_tech_android'
var APP_VERSION_CODE = 479
var VERSION = '3.4.8'
var ENVIRONMENT = 'production1'
var DEBUG = true
var OLD_SOCIETIES = [1]

var SERVER_URL = '/demo/main/'
var PPM_SERVER_URL = '/demo/ppm/'
var FORM_SERVER_URL = '/demo/form/'
var MTR_SERV_SERVER_URL = '/demo/meter/'
var PMT_SERVER_URL = '/demo/payment/'
var VMS_URL = '/demo/visitor/'
var MSG_URL = '/demo/message/'
var DRS_SERV_URL = '/demo/document/'
var SURVEY_API_URL = '/demo/survey/api/'
var IOT_SERVER_URL = '/demo/iot/iot1/'
var PATROL_KPI_URL = '/demo/patrol/'
var MARKET_SERVER_URL = '/demo/market/'
var LINK_SRV_URL = '/demo/visitor/url/'
var TALLY_URL = '/demo/export/'
var AWS_S3_URL = '/demo/files/'

var DRS_URL = '/outside/documents/'
var VMS_UI_URL = '/outside/visitors/'
var VMS_SELF_VISIT_URL = '/outside/visitors/qr-entry#/app/qr'
var TALLY_BRIDGE_URL = '/outside/bridge'
var PUBLIC_UI_URI = '/outside/public/'
var APP_UPDATE_URL = '/outside/product'
var PRODUCT_SITE_URL = '/outside/product/'
var CRM_LEAD_URL = '/demo/crm/lead'
var CAPTCHA_SCRIPT_URL = '/demo/captcha/widget.js'
var HOST_URL = ''
var DWL_UI_URL = ''
var PPM_UI_URI = '../vantix/'
var LANG_FILE_PATH = '../admin/'

var APP_ONE_SINAL_ID = ''
