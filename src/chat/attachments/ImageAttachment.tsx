/*
 * Lays the drawings over their picture in one area. The two come by separate ways: getWhiteboard
 * brings the drawings into the store, while getCachedWhiteboard yields the picture, which is kept
 * in local state. Either may come first, and the drawings do not wait for the picture. The size is
 * worked out from what the message says, so the area keeps its shape when the picture arrives.
 */
import { useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { noop } from '../../core/utils';
import { getWhiteboard } from '../../data/drawings/actions';
import { annotationSvgs } from '../../data/drawings/selectors';
import { getCachedWhiteboard } from '../../data/files/imageCache';
import { FileIcons } from '../../icons/files';
import { untilAnswered } from '../../net/question';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { cover } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';
import { useConnections } from '../../ui/useConnections';
import type { AttachmentProperties } from './Attachment';
import { Info } from './Info';
import { mediaWidth } from './media';
import { calculateImageThumbnailSize } from './sizes';

/** A picture with what people have drawn on it. */
export const ImageAttachment = ({ jid, file, attachment, sent, hidden, onPress, onLongPress }: AttachmentProperties) => {
  const drawings = useSelect((state) => annotationSvgs(state)[jid]);
  // The message brings the size of the picture but nothing that is drawn on it, and a push only the one drawing.
  const isLoaded = useSelect(({ whiteboards }) => whiteboards[jid]?.node !== undefined);
  const [image, setImage] = useState<string>();
  const connections = useConnections();
  // The effect does not read connections. As a dependency it makes the effect run again when its
  // value changes, so a board that is still not loaded is asked for once more.
  useEffect(() => {
    if (!isLoaded) void dispatch(getWhiteboard(jid));
  }, [jid, isLoaded, connections]);
  useEffect(() => {
    let isShown = true;
    untilAnswered(
      () => getCachedWhiteboard(jid),
      () => isShown,
      // The drawings show all the same.
    ).then(({ imageBase64 }) => isShown && setImage(imageBase64), noop);
    // Runs when the jid changes or the component goes. Without it a late answer for the former jid
    // could replace the picture of the new one.
    return () => {
      isShown = false;
    };
  }, [jid]);

  // Both layers and the bar below share this one size. If the layers differed, the drawings would
  // not lie on what they mark.
  const size = calculateImageThumbnailSize(attachment, mediaWidth());
  return (
    <Touch onPress={onPress} onLongPress={onLongPress} aria-label={file?.name}>
      <View style={[styles.area, size]}>
        {image && <Image source={{ uri: image }} resizeMode="contain" style={cover} />}
        {drawings && <SvgUri {...size} svgXmlData={drawings} style={cover} />}
      </View>
      <Info name={file?.name} icon={FileIcons.image()} sent={sent} width={size.width} hidden={hidden} />
    </Touch>
  );
};

const styles = StyleSheet.create({
  area: { overflow: 'hidden', borderTopStartRadius: 4, borderTopEndRadius: 4, backgroundColor: '#000' },
});
