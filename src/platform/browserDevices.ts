/** For what a browser asks, or tells, only once a camera or a microphone is used. */
export const openAndClose = async (wanted: MediaStreamConstraints) => {
  const stream = await navigator.mediaDevices.getUserMedia(wanted);
  stream.getTracks().forEach((track) => track.stop());
};
