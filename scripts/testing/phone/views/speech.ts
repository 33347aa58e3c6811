import { readOut, seen, type View } from './tree';

/** What TalkBack reads out by itself: a live region that changes. One that has only just come onto the screen tells it nothing. */
export const createSpeech = () => {
  const spoken: string[] = [];
  let before = new Map<number, string | undefined>();
  const regionOf = (view: View) => {
    const { accessibilityLiveRegion: mode = 'none' } = view.props;
    return mode === 'none' ? undefined : `${mode} ${readOut([view]).join('\n')}`;
  };
  return {
    spoken,
    follow(roots: View[]) {
      const now = new Map(seen(roots).map((view) => [view.tag, regionOf(view)]));
      for (const [tag, region] of now)
        if (region && before.has(tag) && before.get(tag) !== region) spoken.push(region.slice(region.indexOf(' ') + 1));
      before = now;
    },
  };
};
