/** The small profile modals that the control centre and the profile page open. */
export enum ModalKind {
  None,
  Alias,
  Department,
  Notes,
  Permissions,
  Status,
  Tracking,
  Stream,
}
