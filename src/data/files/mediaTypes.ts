/** What can be played inside the app. */
export const MediaMimeTypes = {
  VIDEO: new Set<string | undefined>([
    'video/x-msvideo',
    'video/mpeg',
    'video/ogg',
    'video/mp2t',
    'video/webm',
    'video/3gpp2',
    'video/mp4',
    'video/quicktime',
    'video/m4v',
  ]),
  AUDIO: new Set<string | undefined>([
    'audio/mpeg',
    'audio/ogg',
    'audio/wav',
    'audio/mp4',
    'audio/aac',
    'audio/flac',
    'audio/amr',
    'audio/opus',
    'audio/m4a',
    'audio/x-m4a',
    'com.apple.m4a-audio',
  ]),
};
