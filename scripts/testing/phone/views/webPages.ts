import type { View } from './tree';

/** Pages inside the app. Node has none: the test is the page, hears what the app tells it, and answers. */
export const createWebPages = (send: (view: View, event: string, payload?: object) => void) => {
  const heard = new Map<number, string[]>();
  const about = ({ props }: View) => ({
    url: props.newSource?.baseUrl ?? '',
    title: '',
    loading: false,
    canGoBack: false,
    canGoForward: false,
    lockIdentifier: 0,
  });
  return {
    open(view: View) {
      heard.set(view.tag, []);
      send(view, 'topLoadingStart', about(view));
      send(view, 'topLoadingFinish', about(view));
    },
    heard: ({ tag }: View) => heard.get(tag) ?? [],
    end: (view: View, didCrash: boolean) => send(view, 'topRenderProcessGone', { didCrash }),
    say: (view: View, text: string) => send(view, 'topMessage', { ...about(view), data: text }),
    commands: {
      injectJavaScript: ({ tag }: View, script: string) => void heard.get(tag)?.push(script),
    },
  };
};
export type WebPages = ReturnType<typeof createWebPages>;
