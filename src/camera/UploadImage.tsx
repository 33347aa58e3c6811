/*
 * Lets a picture be turned in quarter turns and cut on a reduced preview, then applies the same
 * turn and cut to the original when it is sent. `usePreview` owns the preview file, and the angle
 * and the measured room decide how large it is drawn inside `Crop`. `uploadImage` reads the crop,
 * has a new JPEG made and passes it to `handOver`, which gives it back to the surrounding window
 * or queues it for upload. As the redrawing takes time, it is checked afterwards whether the
 * result is still wanted.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Image, Keyboard, StyleSheet, Text, View } from 'react-native';
import { ERROR, QM_ORANGE } from '../core/colors';
import { sameLogin } from '../core/loginNumber';
import { incrFileNameCount } from '../data/files/actions';
import { prepareFileForUpload, type LocalFile } from '../data/files/fileUtils';
import { flashUploadFailure, failureText } from '../data/transfers/failure';
import { goBack } from '../data/view/navigation';
import { CrashReporter } from '../platform/crash';
import { Files } from '../platform/files';
import { redrawPicture, type Size } from '../platform/pictures';
import { dispatch } from '../store/access';
import { absMiddle, font, fontColor, textBaseSize } from '../ui/styles';
import { UrgentView } from '../ui/Urgent';
import { useIsOpen } from '../ui/useIsOpen';
import { BottomFields } from './BottomFields';
import { copyPicture, newPictureAddress } from './copyPicture';
import { Crop, CROP_EDGE, type CropHandle } from './Crop';
import { broadcastFolder, toChat, useDestination, type Target } from './destination';
import type { Geotag } from './geotag';
import { endingOf } from './names';
import { Sheet } from './Sheet';

/**
 * Width and height only go into the breadcrumb here; the layout uses the size of the preview.
 */
export type ImageData = Size & { uri: string; latitude?: number; longitude?: number };

type Properties = Target & {
  imageData: ImageData;
  fileName?: string;
  closeUploadScreen: () => void;
  onBack?: () => void;
};

/** On a screen more cannot be seen. */
const LONGEST_PREVIEW = 1024;

type Preview = Size & { uri: string; url: string };
type Opened = 'loading' | 'invalid' | 'error' | Preview;

/**
 * Files that begin with "BM", the mark of a Windows bitmap, are refused before anything is drawn.
 * A preview comes with a file and a URL, which `close` has to release.
 */
const open = async (uri: string): Promise<Opened> => {
  const start = await Files.read(uri, 0, 2);
  if (String.fromCharCode(...start) === 'BM') return 'invalid';
  const preview = newPictureAddress();
  const size = await redrawPicture(uri, preview, { longest: LONGEST_PREVIEW });
  return { ...size, uri: preview, url: await Files.toUrl(preview) };
};

const close = (opened: Opened) => {
  if (typeof opened === 'string') return;
  Files.releaseUrl(opened.url);
  Files.delete(opened.uri).catch(CrashReporter.report);
};

/**
 * `opening` cannot reject, as failures become 'error'. The cleanup chains `close` to it, so a
 * preview that is finished only after unmounting or a change of `uri` is released as well.
 */
const usePreview = (uri: string) => {
  const [opened, setOpened] = useState<Opened>('loading');
  useEffect(() => {
    let isShown = true;
    const opening = open(uri).catch((): Opened => 'error');
    void opening.then((next) => isShown && setOpened(next));
    return () => {
      isShown = false;
      void opening.then(close);
    };
  }, [uri]);
  return opened;
};

/**
 * The smaller scale wins, so the whole picture fits: with 300 by 400 left inside the edges, 1000
 * by 500 is scaled by 0.3 to 300 by 150. Small pictures are enlarged. A room narrower than both
 * edges gives 0 instead of a negative size.
 */
const fit = ({ width, height }: Size, room: Size): Size => {
  const scale = Math.min((room.width - 2 * CROP_EDGE) / width, (room.height - 2 * CROP_EDGE) / height);
  return { width: Math.max(width * scale, 0), height: Math.max(height * scale, 0) };
};

/**
 * True for 90 and 270, where width and height change places.
 */
const isTurned = (angle: number) => angle % 180 !== 0;

const MESSAGES = {
  invalid: { title: 'common:nouns:note', color: QM_ORANGE, text: 'validators:invalidFile' },
  error: { title: 'common:labels:error', color: ERROR, text: 'mobile:errorOpeningFile' },
};

/** Where a photo or a picked picture is turned, cut and named before it goes anywhere. */
export const UploadImage = ({ imageData, fileName, closeUploadScreen, onBack, ...target }: Properties) => {
  const { t } = useTranslation();
  const { uri, latitude, longitude } = imageData;
  const opened = usePreview(uri);
  const [angle, setAngle] = useState(0);
  const [room, setRoom] = useState<Size>();
  const crop = useRef<CropHandle>(null);
  const { node, recipient, broadcast, queue, handBack } = useDestination(target);
  const isOpen = useIsOpen();
  const isCancelled = useRef(false);

  // After 270 comes 0 again. The crop starts afresh, since its edges were set for the picture as
  // it stood before the turn.
  const rotate = () => {
    setAngle((angle + 90) % 360);
    crop.current?.resetPosition();
  };
  const leave = () => {
    isCancelled.current = true;
    Keyboard.dismiss();
    closeUploadScreen();
  };

  // A window that wants the file gets it and nothing is queued. Otherwise the file is queued even
  // if the screen has closed meanwhile; just the navigation is left out then.
  const handOver = async (copy: LocalFile & { name: string }, geotag: Geotag) => {
    await prepareFileForUpload(copy);
    const file = { name: copy.name, uri: copy.uri, type: 'image/jpeg', size: copy.size ?? 0 };
    dispatch(incrFileNameCount());
    if (handBack) return handBack(file);
    if (recipient && isOpen()) {
      leave();
      toChat(recipient, broadcast);
    }
    // `queue` spreads this object last, so `parentNode` given here replaces its own. Without a
    // shared folder it is the usual node.
    const shared = broadcast && recipient ? broadcastFolder(recipient) : undefined;
    queue(geotag, { file, parentNode: shared ?? node, isTempFile: true });
    if (!recipient && isOpen()) goBack();
  };
  // The crop is given as fractions measured from each side: left 0.1 and right 0.2 leave a width
  // of 0.7. `Crop` must be mounted by now, which is what `imageReady` tells the fields.
  const uploadImage = async (name: string, geotag: Geotag) => {
    const { left, top, right, bottom } = crop.current!.getPosition();
    const redrawing = { turn: angle, crop: { left, top, width: 1 - left - right, height: 1 - top - bottom } };
    CrashReporter.breadcrumb('Crop tool', {
      ...redrawing.crop,
      rotation: angle,
      imageWidth: imageData.width,
      imageHeight: imageData.height,
    });
    // Taken before the slow work, so that `isWanted` can tell afterwards whether the login has
    // changed.
    const current = sameLogin();
    // What has been sent goes out, even if a call for help was answered meanwhile.
    const isWanted = () => current() && !isCancelled.current && (isOpen() || !handBack);
    const takeBack = target.onSending?.();
    try {
      const copy = await copyPicture(uri, redrawing, latitude && longitude ? { latitude, longitude } : undefined);
      // The `await` keeps a failure of `handOver` inside this `try`; a bare `return` would let it
      // pass the `catch`.
      if (isWanted()) return await handOver({ name, uri: copy, type: 'image/jpeg' }, geotag);
      // Nobody has been given this copy, so it is removed here.
      await Files.delete(copy);
    } catch (error) {
      if (isWanted()) flashUploadFailure(name, failureText(error));
    }
    if (!isCancelled.current) takeBack?.();
  };

  const isReady = typeof opened !== 'string';
  // `fit` needs the outline as seen, while the image is laid out unturned because a transform does
  // not change layout. A preview of 1000 by 500 turned by 90 counts as 500 by 1000; in 300 by 400
  // it is shown as 200 by 400, and `upright` is 400 by 200.
  const turned = isReady && isTurned(angle) ? { width: opened.height, height: opened.width } : opened;
  // Undefined until `onLayout` has measured the canvas, which is therefore rendered before `Crop`.
  const shown = typeof turned !== 'string' && room ? fit(turned, room) : undefined;
  const upright = shown && isTurned(angle) ? { width: shown.height, height: shown.width } : shown;
  const fields = (
    <BottomFields
      fileName={fileName}
      fileExtension={endingOf(uri, fileName)}
      imageReady={Boolean(shown)}
      handleImageRotate={rotate}
      uploadImage={uploadImage}
    />
  );
  const message = opened === 'invalid' || opened === 'error' ? MESSAGES[opened] : undefined;
  return (
    <Sheet onClose={leave} onBack={onBack} fields={isReady && fields}>
      {opened === 'loading' && <Text style={styles.text}>{t('mobile:waitForLoading')}</Text>}
      {message && (
        <UrgentView style={styles.card}>
          <Text style={[styles.text, styles.title, { color: message.color }]}>{t(message.title)}</Text>
          <Text style={styles.text}>{t(message.text)}</Text>
        </UrgentView>
      )}
      {isReady && (
        <View style={styles.canvas} onLayout={({ nativeEvent: { layout } }) => setRoom({ width: layout.width, height: layout.height })}>
          {shown && (
            <Crop ref={crop} size={shown}>
              <View style={[absMiddle, styles.picture]}>
                <Image source={{ uri: opened.url }} style={[upright, { transform: [{ rotate: `${angle}deg` }] }]} />
              </View>
            </Crop>
          )}
        </View>
      )}
    </Sheet>
  );
};

const styles = StyleSheet.create({
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center', paddingHorizontal: 16 },
  title: { ...font.BOLD, fontSize: 20 },
  card: { gap: 12, padding: 24, borderRadius: 6, backgroundColor: '#222' },
  canvas: { ...absMiddle, alignSelf: 'stretch' },
  picture: { overflow: 'visible' },
});
