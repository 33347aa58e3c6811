import { memo, useEffect, useState } from 'react';
import { Image, View, type ImageResizeMode, type ImageStyle, type StyleProp, type ViewStyle } from 'react-native';
import { getCachedImage } from '../data/files/imageCache';
import { untilAnswered } from '../net/question';

type Properties = {
  /** With the name it says which picture this is. */
  tag: string;
  name: string;
  url: string;
  style?: StyleProp<ImageStyle>;
  resizeMode?: ImageResizeMode;
};

/** A picture of the server, kept in the account's database. It is looked up once: give it a key when the picture can change. */
export const EncryptedImage = memo(({ tag, name, url, style, resizeMode }: Properties) => {
  const [wanted] = useState({ tag, name, url });
  const [source, setSource] = useState<string>();
  useEffect(() => {
    let isShown = true;
    untilAnswered(
      () => getCachedImage(wanted.tag, wanted.name, wanted.url),
      () => isShown,
    ).then(
      (image) => isShown && setSource(image),
      // The server has none: its place stays empty.
      () => undefined,
    );
    return () => {
      isShown = false;
    };
  }, [wanted]);

  if (!source) return <View style={style as StyleProp<ViewStyle>} />;
  return <Image source={{ uri: source }} style={style} resizeMode={resizeMode} />;
});
EncryptedImage.displayName = 'EncryptedImage';
