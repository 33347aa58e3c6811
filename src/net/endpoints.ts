/** The server's paths, exact to the last character. Those without a leading "/" are resolved against the entry point of an upload. */
export const ApiEndpoints = {
  // Session and log-in
  GET_TOKEN: '/xmpp/token',
  GET_RESET_PASSWORD_STATUS: '/sysadmin/password_reset_is_allowed',
  GET_PASSWORD_MEMORY_STATUS: '/sysadmin/password_memory_is_allowed',
  PRE_LOGIN: '/user/pre_login',
  LOG_IN: '/user/login',
  LOG_OUT: '/user/logout',
  REFRESH_TOKEN: '/user/refresh_access_token',
  IS_AUTHENTICATED: '/user/is_authenticated',
  SETTINGS: '/settings',

  // Item queries, presence and roles
  REQUEST_ITEMS: '/api/requestItems',
  REQUEST_ITEMS_LOGIN: '/api/login_requestItems',
  SEND_PRESENCE: '/api/session/presence',
  SET_PRESENCE: '/api/session/presence_direct',
  REQUEST_PRESENCE: '/api/session/probe',
  ROLES_REQUEST: '/api/request_roles',

  // Users
  USER_GET_SETTINGS: '/user/get_user_settings',
  USER_SET_SETTINGS: '/user/set_user_settings',
  USER_DEACTIVATE: '/api/user/deactivate',
  USER_ACTIVATE: '/api/user/activate',
  USER_SET_PASSWORD: '/api/user/setpassword',
  USER_RESET_PASSWORD: '/user/password_reset',
  USER_CREATE: '/api/user/create',
  USER_ROLES_GET: '/api/user/roles/get',
  USER_ROLES_ADD: '/api/user/roles/add',
  USER_ROLES_REMOVE: '/api/user/roles/remove',
  USER_AFFILIATE: '/api/groups/useraffil/set',
  USER_GET_USERS: '/api/user/getusers',
  USER_IMPORT: '/api/user/import',
  USER_GET_MAP_LAYERS: '/map/user',

  // Groups
  GROUP_CREATE: '/api/groups/create',
  GROUP_DEACTIVATE: '/api/groups/deactivate',
  GROUP_UPDATE_AFFILIATES: '/api/groups/useraffil/set_multi',
  GROUP_UPDATE_AFFILIATES_ASYNC: '/api/groups/useraffil/set_multi_async',
  GROUP_DEPT_AFFILIATE: '/api/groups/deptaffil/set',
  GROUP_SET_MODE: '/api/groups/groupmode/set',
  GROUP_MEMBERSHIP_HISTORY: '/api/groups/group_membership_history',
  GROUP_CHECKOUT: '/api/groups/demand_location',
  GROUP_INVITE_ACCEPT: '/api/groups/invite/accept',
  GROUP_INVITE_DECLINE: '/api/groups/invite/decline',
  GROUP_INVITE_LEAVE: '/api/groups/leave',

  // Incidents
  INCIDENT_CLONE_GROUP: '/api/incidents/add_group_copy',
  INCIDENT_CLONE_GROUP_ASYNC: '/api/incidents/add_group_copy_async',
  INCIDENT_CREATE: '/api/incidents/create',
  INCIDENT_CREATE_GROUP: '/api/incidents/create_group',
  INCIDENT_CREATE_GROUP_ASYNC: '/api/incidents/create_group_async',
  INCIDENT_CONVERT_GROUP: '/api/incidents/convert_group',
  INCIDENT_CONVERT_GROUP_ASYNC: '/api/incidents/convert_group_async',
  INCIDENT_CLONE: '/api/incidents/clone_incident',
  INCIDENT_DEACTIVATE: '/api/incidents/deactivate',
  INCIDENT_UPDATE_AFFILIATES: '/api/incidents/set_multi_member_affils',
  INCIDENT_UPDATE_AFFILIATES_ASYNC: '/api/incidents/set_multi_member_affils_async',
  INCIDENT_INVITE_ACCEPT: '/api/incidents/invite/accept',
  INCIDENT_INVITE_DECLINE: '/api/incidents/invite/decline',
  INCIDENT_INVITE_LEAVE: '/api/incidents/leave',

  // Departments
  DEPT_CREATE: '/api/dept/create',
  DEPT_DEACTIVATE: '/api/dept/deactivate',
  DEPT_GET_ICON_PALETTE: '/api/dept/palette',
  DEPT_UPDATE_ICON_PALETTE: '/api/dept/palette/set',
  DEPT_UPDATE_MAP_LAYERS: '/map/dept',
  DEPT_UPDATE_QUICK_TEXT: '/api/dept/quicktext/set',
  DEPT_LINK_DEPARTMENTS: '/api/dept/links',
  FETCH_DEPTS_TREE: '/api/dept/tree',
  CROSS_DEPT_USER_SEARCH: '/api/dept/users_search',

  // Profiles and chat
  PROFILE_UPDATE: '/api/groups/profile/set',
  MESSAGING_PUBLISH: '/api/groups/chat/set',

  // Objects and files
  OBJECT_ENTRYPOINT: '/api/objects/',
  OBJECT_PUBLISH: '/api/objects/publish',
  OBJECT_META: '/api/objects/meta',
  OBJECT_RETRACT: '/api/objects/remove',
  OBJECT_RESTORE: '/api/objects/restore',
  OBJECT_COPY: '/api/objects/copy',
  OBJECT_DELETE: '/api/objects/delete',
  OBJECT_MOVE: '/api/objects/move',
  OBJECT_UPLOAD: '/api/objects/upload/',
  OBJECT_UPLOAD_RESUMABLE: 'upload_resumable/',
  OBJECT_UPLOAD_PROXY_RESUMABLE: 'upload_resumable_v2/',
  OBJECT_UPLOAD_PROXY_STATUS: 'upload_status/',
  OBJECT_FLATTEN: '/api/objects/renderImage/',
  OBJECT_FINALIZE: '/api/objects/finalize',
  OBJECT_SNAPSHOT: '/api/objects/snapshot',
  OBJECT_PREFIX: '/api/objects/dl/',
  OBJECT_PERMISSIONS: '/api/objects/permissions',
  OBJECT_SHARE: '/api/objects/share',
  OBJECT_UNSHARE: '/api/objects/unshare',
  OBJECT_CLEARANCE: '/api/objects/clearance',
  OBJECT_DUPLICATE: '/api/objects/duplicate',
  OBJECT_BOOKMARK_UPDATE: '/api/objects/bookmark/update',
  OBJECTS_INFO: '/api/objects/get_info',
  OBJECT_GET_BASE_IMAGE: '/api/objects/get_best_image/',
  OBJECTS_BULK_EXPORT: '/api/objects/bulk_export',

  // Whiteboards and feature layers
  WHITEBOARD_GET: '/api/objects/whiteboard',
  WHITEBOARD_FEATURE_LOCK: '/api/objects/whiteboard/lock_annotation',
  WHITEBOARD_FEATURE_UPDATE: '/api/objects/whiteboard/update',
  WHITEBOARD_FEATURE_REMOVE: '/api/objects/whiteboard/annotation/remove',
  WHITEBOARD_ICON: '/api/objects/dl/shared/icons/40/',
  WHITEBOARD_IMPORT_ANNOTATIONS: '/api/objects/whiteboard/import_annotations',
  FEATURE_LAYER: '/api/objects/features_layer',
  FEATURE_LAYER_UPDATE: '/api/objects/features_layer/update',
  FEATURE_LAYER_EXPORT: '/api/objects/features_layer/export',

  // Situation reports
  SITREP_GET: '/api/objects/sitrep',
  SITREP_UPDATE: '/api/objects/sitrep/update',
  SITREP_CHANGE_SUBSTATE: '/api/objects/submit',
  SITREP_ATTACH_FILE: '/api/objects/sitrep/attach',
  SITREP_REMOVE_FILE: '/api/objects/sitrep/remove',
  SITREP_TYPE_GET: '/api/objects/sitreptype',
  SITREP_TYPES_GET: '/api/dept/sitreptypes',
  SITREP_TYPES_ALLOCATE: '/api/objects/sitreptype/allocate',
  SITREPS_QUERY: '/api/dept/sitreps/query',
  SITREP_STATIC_LOCATION: '/api/objects/dl/shared/object/srtype/',

  // Locations
  LOCATION_PUBLISH: '/api/session/location',
  LOCATION_SUBSCRIBE: '/api/session/fast_location',
  LOCATION_GET: '/api/session/get_locations',
  LOCATION_OWN: '/api/session/own_location',

  // Reports
  REPORT: '/qmreport',
  REPORT_MESSAGES: '/qmreport/messages',
  REPORT_LOCATIONS: '/qmreport/locations',
  REPORT_SITREPS: '/qmreport/sitreps',

  // Subscriptions, system, summons, geocoding, tasks and GMS
  SUBSCRIBE: '/api/session/subscribe',
  SYSTEM_GET_INFO: '/api/system/getInfo',
  SUMMON: '/api/groups/summon',
  GEOCODE_SEARCH: '/geocode/search',
  TASK_STATUS: '/api/task_status',
  TASK_CREATE: '/external_integration/fire_event',
  GMS_QUERY: '/api/objects/gms/query',
  GMS_UPDATE: '/api/objects/gms/update',

  // Vigilance (lone-worker check-in)
  VIGILANCE_SET: '/vigilance/set',
  VIGILANCE_SET_ACTIVE: '/vigilance/set_active',
  VIGILANCE_CHECKIN: '/vigilance/checkin',
  VIGILANCE_SUBSCRIBE: '/vigilance/subscribe',

  // Team lists
  GET_TEAM_LIST: '/api/objects/team_list',
  UPDATE_TEAM_LIST: '/api/objects/team_list/update',
  APPLY_TEAM_LIST: '/api/objects/team_list/apply',
  APPLY_TEAM_LIST_ASYNC: '/api/objects/team_list/apply_async',
  TEAM_LIST_MERGE: '/api/objects/team_list/merge',
  TEAM_LIST_IMPORT: '/api/objects/team_list/import',

  // Data lifecycle
  LIFECYCLE_ENTITY_EVENTS: '/api/lifecycle/events',
  LIFECYCLE_GROUP_EXTEND: '/api/lifecycle/extend',
} as const;
