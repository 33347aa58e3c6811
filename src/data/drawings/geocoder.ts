/** A place that an address search has found. */
export type GeocodeResult = { name?: string; place_id?: string; label?: string; lat?: number; lon?: number; address?: string };

/** Why a search found nothing: a key that the app knows, or the server's own words. */
export type SearchError = { key?: string; reason?: string };

export const GEOCODER_NO_RESULTS = 'geocoder:no_results';

/** The geocoder's codes only look like keys of texts. */
export const GEOCODER_RESPONSES: Record<string, string | undefined> = {
  'geocoder:error:service_external': 'geocoder:error:serviceExternal',
  'geocoder:error:service_internal': 'geocoder:error:serviceInternal',
  'geocoder:error:invalid_service_response': 'geocoder:error:invalidServiceResponse',
  [GEOCODER_NO_RESULTS]: 'geocoder:noResults',
};
