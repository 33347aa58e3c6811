import { memo, useEffect, useState } from 'react';
import { Image, View, type ImageResizeMode, type ImageStyle, type StyleProp, type ViewStyle } from 'react-native';
import { getCachedImage } from '../data/files/imageCache';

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
    getCachedImage(wanted.tag, wanted.name, wanted.url).then(
      (image) => isShown && setSource(image),
      // Its place stays empty.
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
