/**
 * The picture is fitted into a square with sides of size.
 */
export interface RemoteIconProps {
  url: string;
  size: number;
  onError: () => void;
}
