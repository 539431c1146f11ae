// The program sees the folder that it is started in.
Module.preRun = () => {
  FS.mkdir('/here');
  FS.mount(NODEFS, {root: '.'}, '/here');
  FS.chdir('/here');
};
