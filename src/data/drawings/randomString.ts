import sampleSize from 'lodash/sampleSize';

const CHARACTERS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** The id of a drawing that is made here: eight characters, none twice. */
export const randomString = () => sampleSize(CHARACTERS, 8).join('');
