// Runs on the page for questions: whoever asks need not know what device they hold.
(function () {
  var field = document.querySelector('[name="device"]');
  if (field) field.value = vantorFormData;
})();
