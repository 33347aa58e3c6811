import { FileError } from './fileTypes';

let makeRoom = async () => false;

/** Brought by those who know what can be fetched again. It tells whether it has taken anything away. */
export const makeRoomBy = (given: typeof makeRoom) => {
  makeRoom = given;
};

/** Does it again for as long as there is something that can make room for it. */
export const withRoom = async <T>(work: () => Promise<T>): Promise<T> => {
  try {
    return await work();
  } catch (error) {
    if (error instanceof FileError && error.reason === 'full' && (await makeRoom())) return withRoom(work);
    throw error;
  }
};
