console.log("Mivo");
